#!/usr/bin/env bash
# Does what a new user does: ./run must build, show a picture that moves, and end cleanly on a signal.
set -euo pipefail
cd "$(dirname "$0")/.."
scratch=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -r "$scratch"' EXIT

fail() {
    tail -n 40 "$scratch/log" >&2
    echo "./run: $1" >&2
    exit 1
}

wait_for() { # seconds, what has failed then, the condition
    local end=$((SECONDS + $1)) failure=$2
    shift 2
    until "$@" 2>/dev/null; do
        kill -0 "${run-$$}" 2>/dev/null || fail "it has ended by itself"
        [ $SECONDS -lt $end ] || fail "$failure"
        sleep 0.2
    done
}

touch "$scratch/log"
Xvfb -displayfd 1 -screen 0 800x480x24 -fbdir "$scratch" >"$scratch/display" 2>/dev/null &
wait_for 60 "no X server" test -s "$scratch/display"
DISPLAY=:$(cat "$scratch/display")
export DISPLAY

AURILON_SAMPLE=$scratch/cockpit ./run 800 480 >"$scratch/log" 2>&1 &
run=$!
is_flying() { xdotool search --name FPS: >/dev/null; } # in the title from the first frame of the flight on
wait_for 2400 "it doesn't get to its first frame" is_flying

has_moved() {
    cksum <"$scratch/Xvfb_screen0" >>"$scratch/pictures"
    [ "$(sort -u "$scratch/pictures" | wc -l)" -ge 20 ]
}
wait_for 120 "the picture stands still" has_moved

kill -TERM $run
wait $run || fail "it has ended with status $?"
echo "./run builds, flies and ends."
