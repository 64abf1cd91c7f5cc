# What the checks on a virtual display share: the display, a home of its own, and a program with its window.

folder=$(mktemp -d)
# The server takes the first number that is free.
Xvfb -displayfd 3 -screen 0 1200x900x24 -nolisten tcp -noreset 3>"$folder/display" >/dev/null 2>&1 &
server=$!
for _ in $(seq 100); do [ -s "$folder/display" ] && break; sleep 0.1; done
export DISPLAY=":$(cat "$folder/display")" HOME=$folder XDG_RUNTIME_DIR=$folder
unset WAYLAND_DISPLAY QT_QPA_PLATFORM XDG_CONFIG_HOME XDG_STATE_HOME XDG_SESSION_TYPE
for _ in $(seq 100); do xdotool getdisplaygeometry >/dev/null 2>&1 && break; sleep 0.1; done

window=
running=
compositor=
finish() { # exit code, message
  for process in $running $compositor; do kill "$process" 2>/dev/null && wait "$process" 2>/dev/null; done
  kill "$server" 2>/dev/null
  rm -rf "$folder"
  printf '%s\n' "$2"
  exit "$1"
}

# await_window SEARCH...: returns when the running program has one.
await_window() {
  for _ in $(seq 200); do
    window=$(xdotool search --onlyvisible "$@" 2>/dev/null | head -n 1)
    [ -n "$window" ] && return
    kill -0 "$running" 2>/dev/null || finish 1 "The program ended before its window opened."
    sleep 0.1
  done
  finish 1 "No window opened."
}

# take_picture FILE [WINDOW]: of something that is there to see.
take_picture() {
  import -window "${2:-root}" "$1"
  local colors
  colors=$(convert "$1" -format %k info:)
  [ "$colors" -gt 20 ] || finish 1 "The window shows nothing: $colors colours."
}

# As the desktop ends a program when its user logs out.
end_program() {
  kill "$running"
  wait "$running" || finish 1 "The program did not end well."
  running=
}
