# What ./run, ./test and .ci/run share: install what is missing, configure once, build.

export LSAN_OPTIONS="suppressions=$PWD/scripts/leaks.txt:print_suppressions=0"
export TSAN_OPTIONS="suppressions=$PWD/scripts/races.txt:print_suppressions=0"

say() { printf '%s\n' "$*" >&2; }

# Says in one line what failed, and ends.
fail() {
  say "$*"
  exit 1
}

# install_packages LIST...
install_packages() {
  local missing
  mkdir -p build
  missing=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $(cat "$@") 2>/dev/null |
    awk '$1 == "installed" { print $2 }' | sort -u | comm -13 - <(sort -u "$@") | tr '\n' ' ')
  [ -z "$missing" ] && return

  say "Installing packages: $missing"
  local root=
  [ "$(id -u)" = 0 ] || root=sudo
  $root apt-get update -q >build/install.log 2>&1 || fail "The package lists cannot be read: see build/install.log"
  # As an argument of env, since sudo drops the variables of its caller.
  $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends $missing >>build/install.log 2>&1 ||
    fail "The packages cannot be installed: see build/install.log"
}

# build PRESET TARGET...
build() {
  local preset=$1
  shift
  install_packages scripts/packages.txt
  # A checkout that was moved or copied has brought the paths of its former place.
  if [ ! -f "build/$preset/build.ninja" ] || ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$preset/CMakeCache.txt"; then
    say "Preparing build/$preset"
    cmake --fresh --preset "$preset" >"build/$preset.log" 2>&1 || fail "CMake failed: see build/$preset.log"
  fi
  NINJA_STATUS='[%f/%t] ' cmake --build --preset "$preset" --target "$@" 2>&1 | show_progress
  [ "${PIPESTATUS[0]}" = 0 ] || fail "The build failed: see the errors above."
}

# Turns a line for each step into one line that counts on a terminal, and into a line for each tenth elsewhere.
show_progress() {
  local terminal=0
  [ -t 2 ] && terminal=1
  awk -v terminal=$terminal '
    match($0, /^\[[0-9]+\/[0-9]+\] /) {
      split(substr($0, 2, RLENGTH - 3), step, "/")
      tenth = int(10 * step[1] / step[2])
      if (terminal) { printf "\rBuilding: %d of %d ", step[1], step[2]; open = 1; fflush() }
      else if (step[2] >= 50 && tenth != last) { print "Building: " 10 * tenth " %"; fflush() }
      last = tenth
      next
    }
    $0 == "ninja: no work to do." { next }
    { if (open) print ""; open = 0; print; fflush() }
    END { if (open) print "" }' >&2
}
