#!/usr/bin/env bash
# Does what a new user does: ./run must build, show a picture that moves, and end cleanly on a signal. Then goes
# through the windows of the menu.
set -euo pipefail
cd "$(dirname "$0")/.."
scratch=$(mktemp -d)
# The X server may overlook a signal, and then sleeps on for ten minutes.
trap 'while kill $(jobs -p) 2>/dev/null; do sleep 0.1; done; rm -r "$scratch"' EXIT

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

(AURILON_SAMPLE=$scratch/cockpit timeout 300 ./run --receiver 2>&1 || true) |
    grep "^Close the sample flight" >/dev/null || fail "a cockpit opens beside the sample flight"

mkdir -p "$scratch/aurilon/data" # a cockpit that runs, as far as its lock tells
(XDG_DATA_HOME=$scratch flock "$scratch/aurilon/" timeout 300 ./run --receiver 2>&1 || true) |
    grep "^Close the cockpit first" >/dev/null || fail "nobody hears that a running cockpit gets no update"

end_run() {
    kill -TERM $run
    wait $run || fail "it has ended with status $?"
}
end_run

# All new memory is zero now, also what was used before: a member without a start value shows, which no sanitizer sees.
rm "$scratch/cockpit/data/preferences.ini" # as at a first start
MALLOC_PERTURB_=255 GLIBC_TUNABLES=glibc.malloc.tcache_count=0 "$scratch/cockpit/aurilon" 800 480 >"$scratch/log" 2>&1 &
run=$!
tap() { # as a finger does, which never stands still
    xdotool mousemove "$@" mousedown 1 sleep 0.1 mousemove_relative 2 1 mouseup 1 sleep 0.3
}
has_chosen() {
    tap 400 259 # a row of both questions
    test -e "$scratch/cockpit/data/preferences.ini"
}
wait_for 120 "it doesn't ask what one flies" has_chosen
wait_for 120 "it doesn't get past the welcome page" is_flying
tap 400 455 # OK
open_window() { xdotool key "$1" sleep 0.5; }
for key in F3 F4 F5 F8 F9 F10; do
    open_window $key
    xdotool key XF86Back sleep 0.2 key XF86Back sleep 0.2 # the first may only end the typing
done
open_window F6
tap 730 450 # Close
open_window F7
end_run
echo "./run builds, flies, opens its windows and ends."
