#!/usr/bin/python3
"""Opens and saves a drawing of 200,000 lines, circles, texts and block references, and lets ezdxf do the same.

    bench/run drawing
"""
import random
import subprocess
import sys
import tempfile
import time

import ezdxf


def entity(number):
    x, y, size = random.uniform(5e6, 6e6), random.uniform(3e5, 9e5), random.uniform(1, 100)
    point = f"10\n{x}\n20\n{y}\n30\n0.0\n"
    kind, own = (
        ("LINE", f"100\nAcDbLine\n{point}11\n{x + size}\n21\n{y - size}\n31\n0.0\n"),
        ("CIRCLE", f"100\nAcDbCircle\n{point}40\n{size}\n"),
        ("TEXT", f"100\nAcDbText\n{point}40\n2.5\n1\nRzędna {number / 100}\n50\n{size}\n100\nAcDbText\n"),
        ("INSERT", f"100\nAcDbBlockReference\n2\nStudnia\n{point}50\n{size}\n"),
    )[number % 4]
    return f"0\n{kind}\n5\n{number + 4096:X}\n100\nAcDbEntity\n8\nSieć {number % 20}\n{own}"


def write(path, count):
    frame = ezdxf.new("R2007")
    frame.blocks.new("Studnia").add_circle((0, 0), 1)
    for number in range(20):
        frame.layers.add(f"Sieć {number}")
    frame.saveas(path)
    with open(path, encoding="utf-8") as file:
        text = file.read()
    begin = text.index("ENTITIES\n") + len("ENTITIES\n")
    with open(path, "w", encoding="utf-8") as file:
        file.write(text[:begin] + "".join(map(entity, range(count))) + text[begin:])


def seconds(work):
    start = time.perf_counter()
    result = work()
    return time.perf_counter() - start, result


build = sys.argv[1] if len(sys.argv) > 1 else "build"
with tempfile.TemporaryDirectory() as folder:
    print("entities        open    save   ezdxf: open    save")
    for count in (20_000, 200_000):
        drawing = f"{folder}/{count}.dxf"
        write(drawing, count)
        result = subprocess.run([f"{build}/bench/bench_drawing", drawing, f"{folder}/out.dxf"], capture_output=True, check=True)
        opened, saved = map(float, result.stdout.split())
        their_open, document = seconds(lambda: ezdxf.readfile(drawing))
        their_save, _ = seconds(lambda: document.saveas(f"{folder}/out.dxf"))
        print(f"{count:8}  {opened:8.3f}{saved:8.3f}  {their_open:12.3f}{their_save:8.3f}")
