#!/usr/bin/python3
"""Cuts the letters of Japanese, Korean and Chinese out of Noto Sans CJK: those of the texts, and those that people commonly
write their names with.

The results, in content/fonts, are checked in. Run this when a letter is missing; it needs Debian's fonts-noto-cjk,
fonts-noto-cjk-extra and python3-fonttools.
"""
import pathlib
import shutil

from fontTools import subset

ROOT = pathlib.Path(__file__).resolve().parent.parent
FONTS = ROOT / "content/fonts"
SOURCE = pathlib.Path("/usr/share/fonts/opentype/noto")


def rows(encoding, first, last):
    """The letters in some rows of a national table of 94 by 94."""
    for row in range(first, last + 1):
        for column in range(1, 95):
            try:
                yield bytes([row + 0xA0, column + 0xA0]).decode(encoding)
            except UnicodeDecodeError:
                pass  # nothing stands there


def between(first, last):
    return map(chr, range(ord(first), ord(last) + 1))


SIGNS = "".join(between("\u3000", "\u301f")) + "".join(between("\uff01", "\uff5e")) + "・ー￥"
# Language: its place in the collection, and what it writes names with.
LANGUAGES = {
    "ja": (0, [*between("ぁ", "ヿ"), *rows("euc_jp", 16, 84), *"髙﨑濵栁德"]),  # the last ones stand in many family names
    "ko": (1, [*between("ㄱ", "ㅣ"), *rows("euc_kr", 16, 40)]),
    "zh": (2, [*rows("gb2312", 16, 87)]),
}


def main():
    for language, (number, letters) in LANGUAGES.items():
        texts = (ROOT / f"content/texts/{language}.txt").read_text(encoding="utf-8")
        wanted = sorted({ord(letter) for letter in [*letters, *SIGNS, *texts] if ord(letter) >= 0x2E80})
        for weight, source in {"Regular": "Medium", "Bold": "Bold"}.items():
            options = subset.Options(font_number=number, hinting=False, layout_features=[], name_IDs=[0, 13, 14],
                                     notdef_outline=False, drop_tables=["BASE", "GSUB", "GPOS", "VORG", "vhea", "vmtx", "DSIG"])
            font = subset.load_font(SOURCE / f"NotoSansCJK-{source}.ttc", options)
            subsetter = subset.Subsetter(options)
            subsetter.populate(unicodes=wanted)
            subsetter.subset(font)
            subset.save_font(font, FONTS / f"{language}-{weight}.otf", options)
    shutil.copy("/usr/share/doc/fonts-noto-cjk/copyright", FONTS / "LICENCE Noto Sans CJK.txt")


main()
