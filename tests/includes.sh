#!/usr/bin/env bash
# Compiles each file by itself. The builds take each folder as one unit, where a file can use what another includes.
set -euo pipefail
cd "$(dirname "$0")/.."
source cmake/packages.sh
folder=build/includes
configure "$folder" -DCMAKE_CXX_COMPILER=clang++ -DAURILON_TESTS=ON -DAURILON_UNITY=OFF
cd "$folder"

# clang takes half the time of g++, but doesn't know all of C++20: g++ judges what clang refuses.
check() {
    local command=${1/ -MD * -c / -fsyntax-only }
    eval "$command" 2>/dev/null && return
    command=$(sed -E 's/clang\+\+/g++/; s/-Xclang (-include-pch -Xclang ("[^"]+"|\S+) )?//g' <<<"$command")
    eval "$command"
}
export -f check

commands=$(ninja -t commands | sed -n 's, -MD , -w&,p') # all that compile
grep -e -emit-pch <<<"$commands" | xargs -d '\n' -P "$(nproc)" -n 1 bash -c
grep -ve -emit-pch <<<"$commands" | xargs -d '\n' -P "$(nproc)" -n 1 bash -c 'check "$1"' check ||
    { echo "These files don't include all that they use." >&2; exit 1; }
