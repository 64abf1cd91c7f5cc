#!/bin/bash
# Fetches real assemblies for the tests of languages/dotnet/types, from a few Debian packages, unpacked into build/assemblies.
# Nothing is installed. The tests work without them.

folder=$(cd "$(dirname "$0")/../../../../.." && pwd)/build/assemblies
packages="keepass2 libgdata2.1-cil libgtk3.0-cil libnewtonsoft-json5.0-cil libnunit-framework2.6.3-cil libsbml5-cil"
mkdir -p "$folder" && cd "$folder" || exit 1
apt-get -o APT::Sandbox::User=root download $packages || exit 1
for package in *.deb; do
  dpkg-deb --fsys-tarfile "$package" | tar -x --wildcards '*.dll' '*.exe' 2>/dev/null
  rm "$package"
done
find . -name 'policy.*' -delete
find . -name '*.dll' -o -name '*.exe' | wc -l
