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


def between(first, last):
    return map(chr, range(ord(first), ord(last) + 1))


def characters(encoding):
    """The Chinese characters of a national table."""
    return {letter for letter in between("一", "鿿") if len(letter.encode(encoding, "ignore")) == 2}


SIGNS = "".join(between("\u3000", "\u301f")) + "".join(between("\uff01", "\uff5e")) + "・ー￥"
# Language: its place in the collection, and what it writes names with. The characters in quotes stand in many names, and in
# no table. What one font lacks the game looks for in the others: so nobody needs what Japan's has a second time.
JAPANESE = characters("euc_jp")
LANGUAGES = {
    "ja": (0, [*between("ぁ", "ヿ"), *between("｡", "ﾟ"), *JAPANESE, *"髙﨑濵栁德瀨彅靑淸橫"]),
    "ko": (1, [*between("ㄱ", "ㅣ"), *between("가", "힣")]),
    "zh": (2, [*characters("gb2312"), *characters("big5") - JAPANESE, *"玥祎喆珺堃瑄芃赟翀璟婳曈镕旸翾彧瑋鈺"]),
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
