#!/usr/bin/env python3
"""Makes a header and a source of constant records for each namespace of the two big tables, and a
header of the number fonts.

  make_tables.py DIRECTORY   writes below DIRECTORY and prints the sources
"""
import csv
import itertools
import operator
import pathlib
import re
import sys

HERE = pathlib.Path(__file__).resolve().parent
UNSETTLED = {"x": 0, "y": 480, "w": 0, "h": 0, "font": 0, "align": 2, "valign": 2, "colour": 1}
TYPES = {"string": "StringResource", "image": "ImageResource", "animation": "AnimationResource",
         "popup": "TutorialPopupResource", "arrow": "TutorialArrowResource",
         "atlas": "RZLabelAtlasResource", "font": "FontResource"}
FIELDS = {"popup": ["characterType", "popup", "x", "y"], "arrow": ["x", "y", "angle", "distance"],
          "atlas": ["fontType"]}


def rows(name):
    with open(HERE / name, encoding="utf-8", newline="") as file:
        yield from csv.DictReader(file, delimiter="\t", quoting=csv.QUOTE_NONE, strict=True)


def literal(text):
    """A C++ string; \\n in a table is already what C++ writes for a line break."""
    if re.search(r'\\(?!n)', text):
        raise ValueError(f"only \\n may follow a backslash: {text}")
    return '"' + text.replace('"', '\\"') + '"'


def pointer(text):
    return literal(text) if text else "nullptr"


def layout(row):
    place, codes = ([int(row[field] or UNSETTLED[field]) for field in fields]
                    for fields in (("x", "y", "w", "h"), ("font", "align", "valign", "colour")))
    values = ", ".join(map(str, [*place, pointer(row["image"]), *codes]))
    return "Layout", f" = Layout::japanese({values})"


def text(row):
    kind = row["kind"]
    extra = dict(pair.split("=", 1) for pair in row["extra"].split(";") if pair)
    values = [str(int(extra.get(field, "0"))) for field in FIELDS.get(kind, [])]
    if kind == "font":
        values = [pointer(extra.get("fontFile", ""))]
    if kind != "arrow":
        values.insert(0, literal(row["text"]))
    return TYPES[kind], f"({', '.join(values)})"


def write(path, text):
    """Leaves an unchanged file alone, so that nothing that includes it is built again."""
    if not path.exists() or path.read_text(encoding="utf-8") != text:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text, encoding="utf-8")


def make(target, table, folder, outer, base, record):
    """Writes the namespaces of one table and answers their sources."""
    sources = []
    names = []
    by_namespace = operator.itemgetter("namespace")
    for namespace, group in itertools.groupby(sorted(rows(table), key=by_namespace), by_namespace):
        records = [(row["name"], *record(row)) for row in group]
        include = f"{folder}/{namespace}.h"
        opening = f"namespace {outer}::{namespace} {{\n\n"
        closing = f"\n}}  // namespace {outer}::{namespace}\n"
        write(target / include, f'#pragma once\n\n#include "{base}"\n\n' + opening +
              "".join(f"extern const {kind} {name};\n" for name, kind, _ in records) + closing)
        source = target / folder / f"{namespace}.cpp"
        write(source, f'#include "{include}"\n\n' + opening +
              "".join(f"constinit const {kind} {name}{value};\n"
                      for name, kind, value in records) + closing)
        sources.append(source)
        names += [(namespace, name) for name, _, _ in records]

    # Every record of a table by its name, for tests and tools.
    includes = "".join(f'#include "{folder}/{name}.h"\n'
                       for name in dict.fromkeys(namespace for namespace, _ in names))
    write(target / "ui/tables" / f"{pathlib.PurePath(folder).name}.h", f"#pragma once\n\n{includes}\n"
          f"#define KORVEL_EACH_{pathlib.PurePath(folder).name.upper()}(DO)" +
          "".join(f" \\\n    DO({namespace}, {name})" for namespace, name in names) + "\n")
    return sources


def make_number_fonts(target):
    fonts = "".join(f'    {{"{row["name"]}", {row["w"]}, {row["h"]}, {row["first"]}}},\n'
                    for row in rows("number-fonts.tsv"))
    write(target / "ui/label/NumberFonts.h", '#pragma once\n\n#include "ui/label/NumberFont.h"\n\n'
          "// By font type.\n"
          f"constexpr NumberFont NUMBER_FONTS[] = {{\n{fonts}}};\n")


def main():
    target = pathlib.Path(sys.argv[1])
    sources = make(target, "layouts.tsv", "ui/layout", "rzlayout", "ui/layout/Layout.h", layout)
    sources += make(target, "texts.tsv", "text", "rzresource", "text/Resource.h", text)
    make_number_fonts(target)
    print(";".join(map(str, sources)), end="")


if __name__ == "__main__":
    main()
