"""Copies the Chinese faces out of the packaged collection, with the line height that the program's layouts expect."""
import struct, sys
from pathlib import Path


def face(collection, number, ascent, descent):
    """One face as a file of its own: the list of its tables, then the tables."""
    start, = struct.unpack_from(">I", collection, 12 + 4 * number)
    count, = struct.unpack_from(">H", collection, start + 4)
    head, body = collection[start:start + 12], b""
    for tag, checksum, offset, length in struct.iter_unpack(">4s3I", collection[start + 12:start + 12 + 16 * count]):
        table = collection[offset:offset + length] + bytes(-length % 4)
        if tag == b"hhea":
            table = table[:4] + struct.pack(">2h", ascent, descent) + table[8:]
            checksum = sum(struct.unpack(f">{len(table) // 4}I", table)) & 0xffffffff
        head += struct.pack(">4s3I", tag, checksum, 12 + 16 * count + len(body), length)
        body += table
    return head + body


source, target = (Path(folder) for folder in sys.argv[1:])
for file, number, name, ascent, descent in (("NotoSansCJK-Regular.ttc", 2, "regular.otf", 1058, -262),
        ("NotoSansCJK-Bold.ttc", 2, "bold.otf", 1058, -262), ("NotoSansCJK-Regular.ttc", 7, "mono.otf", 859, -141)):
    (target / name).write_bytes(face((source / file).read_bytes(), number, ascent, descent))
