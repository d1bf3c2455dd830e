#!/usr/bin/env bash
# Renames a project: it must build again, and the cockpit that used to be kept in its build must find all its data.
set -euo pipefail
cd "$(dirname "$0")/.."
source cmake/packages.sh
tools=$PWD/tools
scratch=$(mktemp -d)
trap 'rm -r "$scratch"' EXIT

fail() {
    echo "A renamed project: $1" >&2
    exit 1
}

mkdir -p "$scratch/old/build/"{cockpit/data,sample}
cd "$scratch/old"
printf 'cmake_minimum_required(VERSION 3.25)\nproject(any NONE)\n' >CMakeLists.txt
configure build/release
[ -e build/sample ] || fail "the sample flight is gone before the project moves"
printf 'Data = %s/old\\ one/build/cockpit/\nTerrain = /media/stick/\n' "$scratch" >build/cockpit/data/data.ini
mkdir "$scratch/autostart"
echo "Exec=\"$PWD/build/cockpit/aurilon\"" >"$scratch/autostart/aurilon.desktop"

mv "$scratch/old" "$scratch/new"
cd "$scratch/new"
configure build/release || fail "it can't be built"
[ ! -e build/sample ] || fail "the sample flight looks for its data in the old folder"

home="$scratch/R&D/aurilon"
mkdir -p "$home" # as a sample flight leaves it
XDG_CONFIG_HOME=$scratch "$tools/moveCockpit" build/cockpit "$home"
[ "$(<"$home/data/data.ini")" = "Data = $home/"$'\nTerrain = /media/stick/' ] || fail "the cockpit misses its data"
[ "$(<"$scratch/autostart/aurilon.desktop")" = "Exec=\"$home/aurilon\"" ] || fail "the cockpit won't start by itself"
[ ! -e build/cockpit ] || fail "there are two cockpits now"
