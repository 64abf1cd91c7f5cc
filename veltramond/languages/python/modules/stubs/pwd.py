# 2 3

class struct_passwd(tuple):
    "What is known of a user."
    pw_name = pw_passwd = pw_gecos = pw_dir = pw_shell = ''
    pw_uid = pw_gid = 0


def getpwall(): "Return all users."; return [struct_passwd()]
def getpwnam(name): "Return a user by the name."; return struct_passwd()
def getpwuid(uidobj): "Return a user by the number."; return struct_passwd()
