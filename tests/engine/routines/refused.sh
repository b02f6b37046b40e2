#!/bin/sh
# Routines that would read what has gone don't compile: refused.sh COMPILER ROOT
failed=0
compiler=$1
root=$2
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
trap 'exit 1' HUP INT TERM # such an end wouldn't remove it
echo '#include "engine/routines/routine.h"' > "$folder/all.h"
"$compiler" -std=c++20 -I "$root" -x c++-header "$folder/all.h" -o "$folder/all.h.gch" || exit 1
# The code of a case as the argument; on the standard output what the compiler says.
compile() {
    printf 'using namespace engine;\n%s\n' "$1" |
        "$compiler" -std=c++20 -fsyntax-only -I "$root" -include "$folder/all.h" -x c++ - 2>&1
}

allowed='struct Door : Object { Routine Open(std::string name, int* count) { co_await NextFrame(); } };
Routine Free(std::string name) { co_await NextFrame(); }'
message=$(compile "$allowed") || { echo "Refused, but sound: $message"; exit 1; }

refuse() {
    if message=$(compile "$2"); then
        echo "Compiles, and must not: $1"
        failed=1
    elif ! echo "$message" | grep -q "$3"; then
        echo "$1: the message does not name the cure ($3): $message"
        failed=1
    fi
}
by_value="a routine takes its parameters by value"
refuse "a reference" 'Routine Say(const std::string& text) { co_await NextFrame(); }' "$by_value"
refuse "a reference behind the own object" \
    'struct Door : Object { Routine Open(int& count) { co_await NextFrame(); } };' "$by_value"
refuse "a member of a class without handles" 'struct Plain { Routine Go() { co_await NextFrame(); } };' "$by_value"
refuse "a lambda" 'auto lambda = [count = 1]() -> Routine { co_await NextFrame(); };' "$by_value"
refuse "a condition that would be destroyed twice" \
    'Routine Say(std::string text) { co_await Until([text] { return text.empty(); }); }' "name it first"
exit $failed
