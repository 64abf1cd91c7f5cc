# 2 3

class struct_group(tuple):
    "What is known of a group."
    gr_name = gr_passwd = ''
    gr_gid = 0
    gr_mem = ['']


def getgrall(): "Return all groups."; return [struct_group()]
def getgrgid(id): "Return a group by the number."; return struct_group()
def getgrnam(name): "Return a group by the name."; return struct_group()
