"""Lets an independent program judge the drawings that the host saves.

One drawing has one of everything that the host makes; the others come from that program itself, in several versions of
the format, and must hold the same after the host has opened and saved them.
"""
import pathlib
import subprocess
import sys
import tempfile

import ezdxf
from ezdxf.enums import TextEntityAlignment
from ezdxf.lldxf.tagwriter import TagCollector
from ezdxf.render.forms import cube

drawings = sys.argv[1]
folder = pathlib.Path(tempfile.mkdtemp())
problems = []


def host(*arguments):
    result = subprocess.run([drawings, *map(str, arguments)], capture_output=True, text=True)
    if result.returncode != 0:
        problems.append(f"drawings {arguments[0]}: {result.stdout}{result.stderr}")


def written(path, *codes):
    """The values of these groups, behind the header."""
    lines = path.read_text(errors="replace").splitlines()
    lines = lines[lines.index("TABLES") + 1 :]
    return [value for code, value in zip(lines[::2], lines[1::2]) if int(code) in codes]


def audited(path):
    drawing = ezdxf.readfile(path)
    audit = drawing.audit()
    problems.extend(f"{path.name}: {entry.message}" for entry in audit.errors + audit.fixes)
    applications = {name for entity in drawing.entitydb.values() if entity.xdata for name in entity.xdata.data}
    problems.extend(f"{path.name}: {name} is not registered" for name in applications if name not in drawing.appids)
    for name, group in drawing.groups:
        if any(group.dxf.handle not in entity.get_reactors() for entity in group):
            problems.append(f"{path.name}: members do not know their group {name}")
    if len(written(path, 390)) < written(path, 0).count("LAYER"):
        problems.append(f"{path.name}: layers without a plot style")
    for linetype in drawing.linetypes:
        codes = [tag.code for tag in linetype.pattern_tags.tags]
        if codes.count(49) != codes.count(74):
            problems.append(f"{path.name}: {linetype} has dashes that do not say whether they are texts")
    following = path.read_text(errors="replace").split("$HANDSEED\n5\n")[1].split("\n")[0]
    if int(following, 16) <= max(int(handle, 16) for handle in written(path, 5, 105)):
        problems.append(f"{path.name}: the next handle is taken")
    return ezdxf.readfile(path)


def foreign(version):
    """A drawing with much that the host does not know."""
    drawing = ezdxf.new(version, setup=True)
    drawing.header["$LTSCALE"] = 2.5
    drawing.layers.add("VIEWPORTS")
    drawing.layers.add("Öffnung", color=1, linetype="DASHED")
    model, paper = drawing.modelspace(), drawing.layout("Layout1") if version != "R12" else drawing.layout()

    window = drawing.blocks.new("Okno", base_point=(1, 2))
    window.add_line((0, 0), (1, 1))
    window.add_attdef("NR", (0, 0), "1")
    drawing.blocks.new("Dom").add_blockref("Okno", (5, 5))
    model.add_blockref("Okno", (10, 10), dxfattribs={"rotation": 30}).add_attrib("NR", "42", (10, 10))
    model.add_blockref("Dom", (20, 20))
    line = model.add_line((0, 0, 0), (1, 2, 3), dxfattribs={"layer": "Öffnung", "color": 4})
    drawing.appids.new("THEIRS")
    line.set_xdata("THEIRS", [(1000, "a" * 255), (1000, "b"), (1002, "{"), (1010, (1, 2, 3)), (1071, 70000), (1002, "}")])
    model.add_text("Größe ^ 50%%d", dxfattribs={"style": "OpenSans"}).set_placement((3, 4), align=TextEntityAlignment.MIDDLE_CENTER)
    model.add_polyline3d([(0, 0, 0), (5, 0, 1), (5, 5, 2)])
    model.add_polymesh((3, 3))
    cube().render_polyface(model)
    model.add_3dface([(0, 0, 1), (1, 0, 1), (1, 1, 1), (0, 1, 1)])
    model.add_linear_dim(base=(3, 2), p1=(0, 0), p2=(3, 0)).render()
    model.add_angular_dim_2l(base=(0, 5), line1=((0, 0), (5, 1)), line2=((0, 0), (1, 5))).render()
    paper.add_line((0, 0), (100, 100))
    paper.add_viewport(center=(5, 5), size=(5, 5), view_center_point=(0, 0), view_height=10)
    if version == "R12":
        return drawing

    model.add_lwpolyline([(0, 0, 0.1, 0.2, 0.5), (5, 0), (5, 5)], close=True)
    pattern = model.add_hatch(color=2)
    pattern.paths.add_polyline_path([(0, 0), (10, 0), (10, 10)], is_closed=True)
    pattern.set_pattern_fill("ANSI31", scale=0.5)
    model.add_hatch().paths.add_edge_path().add_ellipse((0, 0), (3, 0), 0.5, 0, 360)
    model.add_leader([(0, 0), (1, 1), (2, 1)])
    model.add_mtext("Zwei\\PZeilen " + "x" * 600)
    model.add_ellipse((0, 0), (5, 0), 0.3, 0, 3)
    model.add_spline([(0, 0), (1, 2), (3, 3), (4, 0)])
    model.add_xline((0, 0), (0, 1))
    model.add_mline([(0, 0), (1, 0), (2, 5)])
    if version < "R2013":
        model.add_3dsolid().sat = ["400 0 1 0 ", "16 ezdxf 17 ACIS 107 NT 24 x", "1 9.9 1e-6 1e-10 ", "body $-1 ABC ^ #"]
    model.add_image(drawing.add_image_def("foto.png", size_in_pixel=(640, 480)), (1, 1), (2, 2), 30)
    model.add_underlay(drawing.add_underlay_def("plan.pdf"))
    drawing.layouts.new("Plan 2").add_text("second")
    group = drawing.groups.new("Gruppe")
    group.extend(list(model)[:3])
    for member in group:
        member.set_reactors([group.dxf.handle])
    model.set_redraw_order([(model[0].dxf.handle, model[1].dxf.handle), (model[1].dxf.handle, model[0].dxf.handle)])
    model[3].new_extension_dict().add_dictionary_var("THEIRS", "value")
    drawing.ucs.new("Baustelle", dxfattribs={"origin": (1, 2, 3)})
    drawing.views.new("Ansicht")
    return drawing


def compare(path, saved):
    """Everything that has a handle in the first file must be the same in the second."""
    before, after = ezdxf.readfile(path), audited(saved)
    old = before.dxfversion == "AC1009"
    newer_codes = {5, 74, 330, 342, 347, 390} if old else {}
    newer_types = {"VPORT"}  # the view is the host's
    if old:
        newer_types |= {"POLYLINE", "VERTEX", "SEQEND", "VIEWPORT"}  # flat polylines become light ones

    def groups(entity):
        tags = TagCollector.dxftags(entity, dxfversion="AC1021")
        return [(code, str(value).lower()) for code, value in tags if code not in newer_codes]  # names as in their tables

    for handle in written(path, 5, 105):
        entity, other = before.entitydb.get(handle), after.entitydb.get(handle)
        if entity is None or entity.dxftype() in newer_types:
            continue
        if other is None:
            problems.append(f"{path.name}: {entity} is lost")
        elif groups(entity) != groups(other):
            problems.append(f"{path.name}: {entity} was {groups(entity)} and is {groups(other)}"[:2000])
    for layout in before.layouts:
        if len(layout) != len(after.layouts.get(layout.name)):
            problems.append(f"{path.name}: other entities in {layout.name}")
    if len(written(path, 67)) != len(written(saved, 67)):
        problems.append(f"{path.name}: simple readers find other entities in layouts")
    for style in before.dimstyles:
        if style.dxf.dimblk.strip("_") != after.dimstyles.get(style.dxf.name).dxf.dimblk.strip("_"):
            problems.append(f"{path.name}: other arrows in {style}")
    if before.header["$LTSCALE"] != after.header["$LTSCALE"]:
        problems.append(f"{path.name}: other variables")


host("everything", folder / "everything.dxf")
everything = audited(folder / "everything.dxf")
erased = set(written(folder / "less.dxf", *range(320, 370))) - set(audited(folder / "less.dxf").entitydb.keys()) - {"0"}
if erased:
    problems.append(f"less.dxf refers to {erased}, which was erased")
low, high, view = everything.header["$EXTMIN"], everything.header["$EXTMAX"], everything.viewports.get("*Active")[0].dxf
width = view.height * view.aspect_ratio
if not (low[0] < view.center[0] < high[0] and low[1] < view.center[1] < high[1] and view.height > high[1] - low[1] and width > high[0] - low[0]):
    problems.append(f"The view of {view.height} at {view.center} does not show what lies from {low} to {high}")
for version in ("R12", "R2000", "R2007", "R2010", "R2013", "R2018"):
    path, saved = folder / f"{version}.dxf", folder / f"{version}-saved.dxf"
    foreign(version).saveas(path)
    host("resave", path, saved)
    compare(path, saved)

print("\n".join(problems))
sys.exit(1 if problems else 0)
