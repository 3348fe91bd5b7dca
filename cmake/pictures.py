#!/usr/bin/python3
"""Makes every picture of the program from assets/pictures.txt.

pictures.py LIST RES_FOLDER CODE_FOLDER: PNG files for the dark theme in RES_FOLDER, for the light one in
RES_FOLDER/white, and Pictures.h and Builtin.cpp in CODE_FOLDER. A name without a picture is an error.
"""
import ctypes
import re
import sys
from pathlib import Path
from xml.sax.saxutils import escape

THEMES = ("dark", "light")
SCALES = {"": 1.0, "_15": 1.5, "_20": 2.0}


class Entry:
    """One file of the list: an own picture, or a strip of frames side by side."""

    def __init__(self, where, id, name, size, frames, icons, colours, options):
        self.where, self.id, self.name, self.frames = where, id, name, int(frames)
        self.width, self.height = (int(n) for n in (size.split("x") if "x" in size else (size, size)))
        self.icons, self.colours = icons.split(","), colours.split(",")
        self.options = dict(o.partition("=")[::2] for o in options)

    def frame(self, values, n):
        """The n-th of some values; the last one holds for all further frames."""
        return values[min(n, len(values) - 1)]

    def option(self, name, n=0, default=None):
        return self.frame(self.options[name].split(","), n) if name in self.options else default


def read_list(path):
    palette, entries, id = {}, [], None
    for number, line in enumerate(path.read_text().splitlines(), 1):
        words = line.split("#!")[0].split()
        if not words or line.startswith("#"):
            continue
        where = f"{path.name}:{number}"
        if words[0] == "colour":
            palette[words[1]] = dict(zip(THEMES, words[2:4]))
            continue
        if len(words) < 6:
            sys.exit(f"{where}: id, file, size, frames, icon and colour are needed")
        if words[0] != "+":
            id = words[0]
            if id != "-" and any(e.id == id for e in entries):
                sys.exit(f"{where}: the number {id} is taken already; + adds a picture to the one above")
        entries.append(Entry(where, id, *words[1:6], words[6:]))
    return palette, entries


class Painter:
    def __init__(self, folder, palette):
        self.folders = (folder, Path("/usr/share/bootstrap-icons/svg"))
        self.palette, self.icons = palette, {}

    def colour(self, entry, name, theme):
        if name not in self.palette:
            sys.exit(f"{entry.where}: no colour is named '{name}'")
        return self.palette[name][theme]

    def icon(self, entry, name):
        """The drawing inside an icon's file, and the square or oblong that it fills."""
        if name not in self.icons:
            files = [f / f"{name}.svg" for f in self.folders]
            file = next((f for f in files if f.exists()), None)
            if file is None:
                sys.exit(f"{entry.where}: no icon is named '{name}'")
            text = file.read_text()
            head = re.search(r"<svg[^>]*>", text)
            self.icons[name] = (text[head.end():text.rindex("</svg>")], re.search(r'viewBox="([^"]*)"', head[0])[1])
        return self.icons[name]

    def svg(self, entry, theme, scale):
        w, h, parts = entry.width, entry.height, []
        for n in range(entry.frames):
            x, colour = n * w, self.colour(entry, entry.frame(entry.colours, n), theme)
            back = entry.option("on", n, "none")
            if back != "none":
                parts.append(f'<rect x="{x}" width="{w}" height="{h}" rx="{entry.option("round", 0, 0)}" '
                             f'fill="{self.colour(entry, back, theme)}"/>')
            label = entry.option("label")
            name = entry.frame(entry.icons, n)
            if name != "none":
                drawing, box = self.icon(entry, name)
                drawing = re.sub(r"@(\w+)", lambda m: self.colour(entry, m[1], theme), drawing)
                box = [float(b) for b in box.split()]
                high = float(entry.option("glyph", 0, min(w, h) if box[2] == box[3] else h))
                wide = high * box[2] / box[3]
                left = x + (float(entry.option("left")) if "left" in entry.options else (w - wide) / 2)
                shift = float(entry.option("shift", 0, 0))     # onto whole pixels, for icons drawn between them
                parts.append(f'<svg x="{left}" y="{(h - high) / 2}" width="{wide}" height="{high}" color="{colour}" '
                             f'viewBox="{box[0] + shift} {box[1] + shift} {box[2]} {box[3]}" fill="currentColor">{drawing}</svg>')
            if label:
                size = float(entry.option("text", 0, 15))
                at = x + (float(entry.option("left")) + float(entry.option("glyph")) + 5 if name != "none" else w / 2)
                parts.append(f'<text x="{at}" y="{h / 2 + size * 0.36}" font-family="Noto Sans CJK SC" font-size="{size}" fill="{colour}" '
                             f'text-anchor="{"start" if name != "none" else "middle"}">{escape(label)}</text>')
        wide = w * entry.frames
        svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {wide} {h}">{"".join(parts)}</svg>'
        return svg, round(wide * scale), round(h * scale)


class Rectangle(ctypes.Structure):
    _fields_ = [(name, ctypes.c_double) for name in ("x", "y", "width", "height")]


class Renderer:
    """librsvg in this process: its command would take half a minute to start for each picture anew."""

    def __init__(self):
        self.rsvg, self.cairo = ctypes.CDLL("librsvg-2.so.2"), ctypes.CDLL("libcairo.so.2")
        self.rsvg.rsvg_handle_new_from_data.restype = ctypes.c_void_p
        self.rsvg.rsvg_handle_render_document.argtypes = [ctypes.c_void_p, ctypes.c_void_p, ctypes.POINTER(Rectangle), ctypes.c_void_p]
        for name in ("cairo_image_surface_create", "cairo_create"):
            getattr(self.cairo, name).restype = ctypes.c_void_p

    def write(self, svg, width, height, file):
        file.parent.mkdir(parents=True, exist_ok=True)
        data = svg.encode()
        handle = ctypes.c_void_p(self.rsvg.rsvg_handle_new_from_data(data, ctypes.c_size_t(len(data)), None))
        surface = ctypes.c_void_p(self.cairo.cairo_image_surface_create(0, width, height))
        context = ctypes.c_void_p(self.cairo.cairo_create(surface))
        drawn = handle and self.rsvg.rsvg_handle_render_document(handle, context, Rectangle(0, 0, width, height), None)
        if not drawn or self.cairo.cairo_surface_write_to_png(surface, str(file).encode()) != 0:
            sys.exit(f"{file} was not drawn:\n{svg[:2000]}")
        self.cairo.cairo_destroy(context)
        self.cairo.cairo_surface_destroy(surface)
        self.rsvg.g_object_unref(handle)


def name_of(file):
    """system_menu_close_normal -> systemMenuClose: what the code calls the pictures of a number."""
    words = re.split("[_-]", re.sub("_(normal|nomal|default)$", "", file))
    name = words[0] + "".join(w[:1].upper() + w[1:] for w in words[1:])
    return "deleteItem" if name == "delete" else name


def enum_of(files):
    """Pairs of number and file as an enumeration; a name that comes twice does not compile."""
    return ", ".join(f"{name_of(file)} = {number}" for number, file in sorted(files))


def write_if_changed(file, text):
    if not file.exists() or file.read_text() != text:
        file.write_text(text)


def write_code(entries, builtin, folder):
    sets = {}
    for e in entries:
        if e.id != "-":
            sets.setdefault(int(e.id), []).append(e)
    rows = "".join(f'    {{ {name_of(s[0].name)}, {s[0].frames}, {"true" if "scaled" in s[0].options else "false"}, '
                   f'{{ {", ".join(chr(34) + e.name + chr(34) for e in s)} }} }},\n' for id, s in sorted(sets.items()))
    write_if_changed(folder / "Pictures.h", f"""#pragma once

// Made from assets/pictures.txt.

namespace pictures {{

enum Id : int {{ {enum_of((id, s[0].name) for id, s in sets.items())} }};

struct Set {{ Id id; int frames; bool scaled; const char* files[3]; }};

inline constexpr Set sets[] =
{{
{rows}}};

struct Builtin
{{
    enum Id : int {{ {enum_of((number, e.name) for number, e in builtin.items())} }};
    const void* data;
    int size;
}};
Builtin builtin (int theme, Builtin::Id);       // PNG; empty when there is none

}}
""")
    arrays, table = [], []
    for theme in THEMES:
        for number in range(1, max(builtin) + 1):
            data = (folder / "builtin" / theme / f"{number}.png").read_bytes()
            arrays.append(f"static const unsigned char {theme}{number}[] = {{ {','.join(map(str, data))} }};\n")
        table.append("    { " + ", ".join(f"{{ {theme}{n}, sizeof {theme}{n} }}" for n in range(1, max(builtin) + 1)) + " },\n")
    write_if_changed(folder / "Builtin.cpp", f"""// Made from assets/pictures.txt.
#include "pictures/Pictures.h"

{"".join(arrays)}
static const pictures::Builtin table[2][{max(builtin)}] =
{{
{"".join(table)}}};

pictures::Builtin pictures::builtin (int theme, Builtin::Id number)
{{
    return theme >= 0 && theme < 2 && number >= 1 && number <= {max(builtin)} ? table[theme][number - 1] : Builtin {{ nullptr, 0 }};
}}
""")


def main(list_file, res, code):
    palette, entries = read_list(list_file)
    painter = Painter(list_file.with_suffix(""), palette)
    builtin = {int(e.id[1:]): e for e in entries if e.id.startswith("b")}
    files = [e for e in entries if not e.id.startswith("b")]
    missing = set(range(1, 32)) - set(builtin)
    if missing:
        sys.exit(f"{list_file.name}: built-in pictures without a line: {missing}")

    jobs = []
    for theme, folder in zip(THEMES, (res, res / "white")):
        for e in files:
            for suffix, scale in SCALES.items():
                if not suffix or "scaled" in e.options:
                    jobs.append((*painter.svg(e, theme, scale), folder / f"{e.name}{suffix}.png"))
        for number, e in builtin.items():
            jobs.append((*painter.svg(e, theme, 1.0), code / "builtin" / theme / f"{number}.png"))
    made = [job[-1] for job in jobs]
    doubles = {f.name for f in made if made.count(f) > 1}
    if doubles:
        sys.exit(f"{list_file.name}: listed twice: {doubles}")

    renderer = Renderer()
    for job in jobs:
        renderer.write(*job)
    for folder in (res, res / "white", res / "head_portraits", res / "white" / "head_portraits"):
        for old in folder.glob("*.png"):
            if old not in made:
                old.unlink()
    write_code(files, builtin, code)


main(*(Path(a) for a in sys.argv[1:4]))
