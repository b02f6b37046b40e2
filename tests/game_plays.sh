#!/bin/sh
# Starts the game in an empty folder, plays for some seconds and starts it again in the same one.
drive=$1
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
for start in first second; do
    "$drive" --folder "$folder" --seed 1 <<COMMANDS || exit 1
seconds 5
quit
COMMANDS
done
