#!/bin/sh
# What players get holds none of the developers' tools and no way to them: no_developer_tools.sh KRELL DRIVE
krell=$1 drive=$2
cd "$(dirname "$0")/.." || exit 1
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
trap 'exit 1' HUP INT TERM # such an end wouldn't remove it
fail() { echo "$*" && exit 1; }

# The front end signs in by buttons of the same folder.
grep -rhoE --exclude='sign_in_buttons.*' '^(DESCRIBE|DEBUG_BUTTON|DEBUG_TOGGLE)\(\w+' game/devtools | sed 's/.*(//' | sort >"$folder/tools"
[ -s "$folder/tools" ] || fail "No tools found in game/devtools"
strings -n 4 "$krell" | sort -u | comm -12 - "$folder/tools" >"$folder/found"
[ -s "$folder/found" ] && fail "The program knows" $(cat "$folder/found")

for way in "--page debug" "--scene s_developer"; do
    "$drive" $way </dev/null 2>/dev/null && fail "$way opens"
done
"$drive" --folder "$folder/saved" --set developer=true <<COMMANDS || fail "The game didn't play"
until trace MenuSystemPageOpened within 30
errors none
COMMANDS
[ -e "$folder/saved/Logs" ] && fail "Logs are written"
exit 0
