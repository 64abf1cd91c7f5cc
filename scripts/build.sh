# What ./run, ./test and .ci/run share: install what is missing, configure once, build.

export LSAN_OPTIONS="suppressions=$PWD/scripts/leaks.txt:print_suppressions=0"
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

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
  if [ ! -f "build/$preset/build.ninja" ]; then
    say "Preparing build/$preset"
    cmake --preset "$preset" >"build/$preset.log" 2>&1 || fail "CMake failed: see build/$preset.log"
  fi
  NINJA_STATUS='[%f/%t] ' cmake --build --preset "$preset" --target "$@" -- --quiet ||
    fail "The build failed: see the errors above."
}
