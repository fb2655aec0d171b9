#!/usr/bin/env python3
"""Writes the kinds of states, the effects of skills and those of passive skills as enums and tables.

make_tables.py FOLDER    prints the files to compile

states.tsv
  side     who is under it: the party, the enemies as a whole, or a single enemy who keeps it himself
  icon     its place among the icons of its side
  effect   good or bad for the party
  turns    "kept" when skills that lengthen or end all states leave it alone
  same     the worse or second form that a list with it means, too
  picture  its icon, without what its animations are called by
  still    the same as a picture in lists and texts
  mark     what stands for it in the icons of other states

effects.tsv
  allies, enemies          who may use it: for a state that is set as any other, or for something
                           of its own
  ally state, enemy state  the state that it gives
  search, enemy search     among whom either side searches a target before it uses it: "none" when
                           none is needed, "own" when the effect itself is asked, "never" when
                           it alone isn't worth a skill
  aim                      whom an enemy aims at before a skill that begins with it: the party or
                           itself, otherwise whom it has aimed at last
  location                 what it makes of its "location", where it doesn't simply follow it
  test                     how somebody is tested
  hit                      on whom it is seen, then the fields of HitLook that are true, in their
                           order; "party/enemies" where effects that name the party differ
  display                  what the partner of a battle for two sees
  order                    what comes first when a skill has several
  animation                "=" and a word where it depends on who uses it
  no target                what it means that it finds none, for the warning beside its skill

passives.tsv
  owner    whose skills have the effect; each kind counts its own
  trigger  the occasion at which a captain's effect is asked
  reach    "all" when it never restricts whom it touches
"""
import csv
import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
HEAD = "// Made from {}; see make_tables.py.\n"


def rows(name):
    with open(HERE / name, encoding="utf-8", newline="") as file:
        return list(csv.DictReader(file, delimiter="\t", quoting=csv.QUOTE_NONE))


def word(text):
    return "".join(part[:1].upper() + part[1:] for part in text.replace("-", " ").split()) or "None"


def enum(name, entries):
    lines = "".join(f"    {row['name']} = {row['number']},\n" for row in entries)
    return f"enum class {name} : int32_t {{\n    None = 0,\n{lines}}};\n"


def state(row):
    kind = f"StateKind::{row['name']}"
    return (f"{{{kind}, StateSide::{word(row['side'])}, {row['icon'] or 0}, "
            f"{str(row['effect'] == 'bad').lower()}, {str(row['effect'] == 'good').lower()}, "
            f"{str(row['turns'] == 'kept').lower()}, StateKind::{row['same'] or 'None'}, "
            f"\"{row['picture']}\"}}")


def state_pictures(row):
    return f"{{\"{row['still'] + '.png' if row['still'] else ''}\", \"{row['mark'] + '.ssd' if row['mark'] else ''}\"}}"


def hit_look(text):
    seen_on, *flags = text.split(", ")
    ways = seen_on.split("/")
    return (f"{{.ofParty = SeenOn::{word(ways[0])}, .ofOthers = SeenOn::{word(ways[-1])}" +
            "".join(f", .is{word(flag)} = true" for flag in flags) + "}")


def effect(row):
    return (f"{{EffectType::{row['name']}, EffectUse::{word(row['allies'])}, "
            f"EffectUse::{word(row['enemies'])}, StateKind::{row['ally state'] or 'None'}, "
            f"StateKind::{row['enemy state'] or 'None'}, TargetSearch::{word(row['search'])}, "
            f"EffectLocation::{word(row['location'] or 'places')}, "
            f"TargetTest::{word(row['test'])}, {hit_look(row['hit'])}, \"{row['display']}\", "
            f"{row['order']}, \"{row['animation']}\", WithoutTarget::{word(row['no target'])}}}")


def enemy_search(row):
    return f"TargetSearch::{word(row['enemy search'])}"


def enemy_aim(row):
    return f"EnemyAim::{word(row['aim'] or 'last')}"


def table(entries, count, line):
    by_number = {int(row["number"]): line(row) for row in entries}
    return ",\n".join("    " + by_number.get(number, "{}") for number in range(count))


def write(path, text):
    if not path.exists() or path.read_text(encoding="utf-8") != text:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text, encoding="utf-8")


def main():
    folder = pathlib.Path(sys.argv[1]) / "battle" / "data"
    states, effects = rows("states.tsv"), rows("effects.tsv")
    for source, name, entries in (("states.tsv", "StateKind", states),
                                  ("effects.tsv", "EffectType", effects)):
        write(folder / f"{name}.h", HEAD.format(source) +
              f"#pragma once\n\n#include <cstdint>\n\nnamespace Quest {{\n\n"
              f"{enum(name, entries)}\n}}  // namespace Quest\n")
    passives = rows("passives.tsv")
    enums = [enum(word(owner) + "Effect", [row for row in passives if row["owner"] == owner])
             for owner in dict.fromkeys(row["owner"] for row in passives)]
    triggers = dict.fromkeys(row["trigger"] for row in passives if row["trigger"])
    cases = "".join(f"    case CaptainEffect::{row['name']}: return CaptainTrigger::{row['trigger']};\n"
                    for row in passives if row["trigger"])
    for_all = "".join(
        f"constexpr bool isForAll({owner} effect) {{\n    switch (effect) {{\n" +
        "".join(f"    case {owner}::{row['name']}:\n" for row in passives
                if word(row["owner"]) + "Effect" == owner and row["reach"] == "all") +
        "        return true;\n    default: return false;\n    }\n}\n"
        for owner in dict.fromkeys(word(row["owner"]) + "Effect" for row in passives
                                   if row["reach"] == "all"))
    write(folder / "PassiveEffects.h", HEAD.format("passives.tsv") +
          "#pragma once\n\n#include <cstdint>\n\nnamespace Quest {\n\n" + "\n".join(enums) +
          "\n// When a captain's effect is asked.\nenum class CaptainTrigger {\n    None,\n" +
          "".join(f"    {trigger},\n" for trigger in triggers) + "};\n\n"
          "constexpr CaptainTrigger triggerOf(CaptainEffect effect) {\n    switch (effect) {\n" +
          cases + "    default: return CaptainTrigger::None;\n    }\n}\n\n"
          "// They touch everybody.\n" + for_all + "\n}  // namespace Quest\n")
    source = folder / "BattleTables.cpp"
    write(source, HEAD.format("states.tsv and effects.tsv") +
          '#include "battle/data/EnemySearches.h"\n#include "battle/data/StateKinds.h"\n'
          '#include "battle/data/StatePictures.h"\n\n'
          "namespace Quest {\n\n"
          "const std::array<StateInfo, STATE_COUNT> STATES{{\n"
          f"{table(states, 204, state)}}}}};\n\n"
          "const std::array<StatePictures, STATE_COUNT> STATE_PICTURES{{\n"
          f"{table(states, 204, state_pictures)}}}}};\n\n"
          "const std::array<EffectInfo, EFFECT_COUNT> EFFECTS{{\n"
          f"{table(effects, 284, effect)}}}}};\n\n"
          "const std::array<TargetSearch, EFFECT_COUNT> ENEMY_SEARCHES{{\n"
          f"{table(effects, 284, enemy_search)}}}}};\n\n"
          "const std::array<EnemyAim, EFFECT_COUNT> ENEMY_AIMS{{\n"
          f"{table(effects, 284, enemy_aim)}}}}};\n\n}}  // namespace Quest\n")
    print(source, end="")


main()
