#!/usr/bin/env python3
"""Makes a folder with a map service whose ground is known: ground.py FOLDER

256 x 256 cells of 2 m say where they are: red = column from the west, green = row from the north. Blue is a chessboard:
without it a JPEG is so small that it counts as blank.
"""
import shutil
import struct
import sys
import zlib
from pathlib import Path

CELLS, SIZE = 256, 2
GROUND = {"pl": (2180, 571144, 242440), "de": (25833, 390744, 5819744), "ro": (3844, 587648, 325568)}  # grid, west, south


def picture():
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    rows, above = b"", bytes(3 * CELLS)
    for row in range(CELLS):
        line = b"".join(bytes((column, row, (column + row) % 2 * 255)) for column in range(CELLS))
        rows += b"\2" + bytes((here - there) % 256 for here, there in zip(line, above))  # 2: less the row above
        above = line
    head = struct.pack(">IIBBBBB", CELLS, CELLS, 8, 2, 0, 0, 0)
    return b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", zlib.compress(rows)) + chunk(b"IEND", b"")


if __name__ == "__main__":
    folder = Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    for name in ("ground.map", "mapserver.conf"):
        shutil.copy(Path(__file__).with_name(name), folder)
    for name, (_, west, south) in GROUND.items():
        (folder / f"{name}.png").write_bytes(picture())
        north_west = f"{west + SIZE / 2}\n{south + CELLS * SIZE - SIZE / 2}\n"  # centre of the first cell
        (folder / f"{name}.pgw").write_text(f"{SIZE}\n0\n0\n{-SIZE}\n{north_west}")
