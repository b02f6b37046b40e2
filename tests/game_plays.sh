#!/bin/sh
# The whole program from outside: starts in an empty folder, reaches a page, ends; and once more on what it saved.
drive=$1
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
trap 'exit 1' HUP INT TERM # such an end wouldn't remove it
for start in first second; do
    "$drive" --folder "$folder" --seed 1 <<COMMANDS || exit 1
until trace MenuSystemPageOpened within 30
seconds 5
errors none
quit
COMMANDS
done
