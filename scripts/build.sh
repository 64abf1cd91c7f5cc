# What ./run, ./test and .ci/run share: install what is missing, configure once, build.

say() { printf '%s\n' "$*" >&2; }

# Says in one line what failed, and ends.
fail() {
  say "$*"
  exit 1
}

install_packages() {
  local missing
  missing=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $(cat scripts/packages.txt) 2>/dev/null |
    awk '$1 == "installed" { print $2 }' | sort | comm -13 - <(sort scripts/packages.txt) | tr '\n' ' ')
  [ -z "$missing" ] && return

  say "Installing packages: $missing"
  local root=
  [ "$(id -u)" = 0 ] || root=sudo
  $root apt-get update -q >build/install.log 2>&1 || fail "The package lists cannot be read: see build/install.log"
  DEBIAN_FRONTEND=noninteractive $root apt-get install -y -q --no-install-recommends $missing >>build/install.log 2>&1 ||
    fail "The packages cannot be installed: see build/install.log"
}

# build PRESET TARGET...
build() {
  local preset=$1
  shift
  mkdir -p build
  install_packages
  if [ ! -f "build/$preset/build.ninja" ]; then
    say "Preparing build/$preset"
    cmake --preset "$preset" >"build/$preset.log" 2>&1 || fail "CMake failed: see build/$preset.log"
  fi
  # Silent when there is nothing to do.
  NINJA_STATUS='[%f/%t] ' cmake --build --preset "$preset" --target "$@" -- --quiet || fail "The build failed: see the errors above."
}
