#!/usr/bin/env python3
"""Writes engine/base/unicode_table.inc: which characters are letters or digits, and how their case changes.

Run it again for a newer version of Unicode: tools/unicode_table.py > engine/base/unicode_table.inc
"""
import unicodedata

NEUTRAL = {0x130, 0x131}  # the Turkish i with and without dot: keep their case, whatever the language


def single(changed, c):
    return ord(changed) if len(changed) == 1 else ord(c)


def properties(code):
    c = chr(code)
    category = unicodedata.category(c)
    kind = {"Lu": "Upper", "Ll": "Lower", "Nd": "Digit"}.get(category, "Letter" if category[0] == "L" else None)
    if code in NEUTRAL:
        return kind, 0, 0
    # Where the capital form is several characters, the title form may still be one.
    upper = single(c.upper(), c) if len(c.upper()) == 1 else single(c.title(), c)
    return kind, upper - code, single(c.lower(), c) - code


def ranges():
    code = 0x80
    while code < 0x110000:
        first = properties(code)
        if first == (None, 0, 0):
            code += 1
            continue
        end = code
        pair = [("Upper", 0, 1), ("Lower", -1, 0)]
        while properties(end) == pair[(end - code) % 2]:
            end += 1
        if end - code >= 2:
            end -= (end - code) % 2
            yield code, end - 1, ("Pairs", 0, 0)
        else:
            end = code
            while end < 0x110000 and properties(end) == first:
                end += 1
            yield code, end - 1, first
        code = end


print(f"// Made by tools/unicode_table.py from Unicode {unicodedata.unidata_version}: first, last, kind, steps to the")
print("// capital and to the small letter. In Pairs each capital is followed by its small letter.")
line = ""
for first, last, (kind, upper, lower) in ranges():
    entry = f"{{{first:#x}, {last:#x}, {kind or 'Other'}, {upper}, {lower}}},"
    if len(line) + len(entry) + 1 > 120:
        print(line)
        line = ""
    line += (" " if line else "") + entry
print(line)
