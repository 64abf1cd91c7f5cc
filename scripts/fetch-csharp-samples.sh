#!/bin/bash
# Fetches real C# files for the tests of languages/dotnet: the sources of a few Debian packages, unpacked into
# build/csharp-samples. Nothing is installed. The tests work without them.

cd "$(dirname "$0")/.." || exit 1
packages="keepass2 protobuf nunit newtonsoft-json thrift flatbuffers repetier-host libgpod"
folder=$PWD/build/csharp-samples
mkdir -p "$folder/lists/partial" "$folder/archives" || exit 1

# Package lists of our own, since most machines have none for sources.
cat >"$folder/sources.list" <<END
deb-src [signed-by=/usr/share/keyrings/debian-archive-keyring.gpg] http://deb.debian.org/debian bookworm main
END
options=(-o "Dir::State::Lists=$folder/lists" -o "Dir::Etc::SourceList=$folder/sources.list" -o Dir::Etc::SourceParts=/dev/null
  -o APT::Sandbox::User=root)
apt-get "${options[@]}" update -q || exit 1
(cd "$folder/archives" && apt-get "${options[@]}" source --download-only --tar-only $packages) || exit 1

for archive in "$folder"/archives/*.orig*.tar.*; do
  case $archive in *.asc) continue ;; esac
  name=$(basename "$archive" | sed 's/_.*//')
  mkdir -p "$folder/$name"
  tar -xf "$archive" -C "$folder/$name" --wildcards '*.cs' '*.vb' 2>/dev/null
done
find "$folder" -name '*.cs' | wc -l
