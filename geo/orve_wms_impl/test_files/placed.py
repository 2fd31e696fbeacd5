#!/usr/bin/env python3
"""How far the basemaps of a drawing lie from the true ground: placed.py DRAWING.dxf EPSG

Two numbers for each image: the worst of its four quarters, in pixels, and how many metres the world file disagrees.
"""
import sys
from math import hypot

import ezdxf
from osgeo import gdal, osr

from ground import CELLS, GROUND, SIZE

gdal.UseExceptions()


def grid(code):
    system = osr.SpatialReference()
    system.ImportFromEPSG(code)
    system.SetAxisMappingStrategy(osr.OAMS_TRADITIONAL_GIS_ORDER)  # easting first
    return system


drawing = int(sys.argv[2])
code, west, south = GROUND[{25832: "de", 25833: "de", 3844: "ro"}.get(drawing, "pl")]
true_place = osr.CoordinateTransformation(grid(code), grid(drawing))
for image in ezdxf.readfile(sys.argv[1]).query("IMAGE"):
    picture = gdal.Open(image.image_def.dxf.filename)
    width, height = picture.RasterXSize, picture.RasterYSize
    corner, u, v = image.dxf.insert, image.dxf.u_pixel, image.dxf.v_pixel  # lower left corner, edges of one pixel

    def place(column, row):
        return corner + u * column + v * (height - row)

    off = []
    size = width // 2
    for column in (0, width - size):
        for row in (0, height - size):
            red, green = (sum(piece) / size**2 for piece in
                          (picture.GetRasterBand(band).ReadRaster(column, row, size, size) for band in (1, 2)))
            x, y, _ = true_place.TransformPoint(west + (red + 0.5) * SIZE, south + (CELLS - green - 0.5) * SIZE)
            away = place(column + size / 2, row + size / 2) - (x, y)
            off.append(hypot(away.dot(u) / u.dot(u), away.dot(v) / v.dot(v)))
    x, a, b, y, d, e = picture.GetGeoTransform()  # from the world file
    apart = max((place(column, row) - (x + a * column + b * row, y + d * column + e * row)).magnitude
                for column in (0, width) for row in (0, height))
    print(f"{max(off):.2f} {apart:.4f}")
