"""Copies the Chinese faces out of the packaged collection, with the line height that the program's layouts expect."""
import sys
from fontTools.ttLib import TTFont

source, target = sys.argv[1:]
for file, number, name, ascent, descent in (("NotoSansCJK-Regular.ttc", 2, "regular.otf", 1058, -262),
        ("NotoSansCJK-Bold.ttc", 2, "bold.otf", 1058, -262), ("NotoSansCJK-Regular.ttc", 7, "mono.otf", 859, -141)):
    face = TTFont(f"{source}/{file}", fontNumber=number, recalcBBoxes=False, recalcTimestamp=False)
    face["hhea"].ascent, face["hhea"].descent = ascent, descent
    face.save(f"{target}/{name}")
