#!/usr/bin/env python3
"""generate.py FOLDER: writes the record and database classes of schema.tsv below FOLDER/db.

Prints the source files to compile. A file whose text stays the same is not touched.
"""
import csv
import itertools
import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
FOLDERS = {"korveldb": "user", "devicedb": "device"}  # all others: master
CPP_TYPES = {
    "boolean": "bool",
    "integer": "int32_t",
    "bigint": "int64_t",
    "ubigint": "uint64_t",
    "string": "std::string",
    "double": "double",
    "datetime": "litesql::DateTime",
}
COLUMN_KINDS = {
    "boolean": "Boolean",
    "integer": "Integer",
    "bigint": "BigInteger",
    "ubigint": "Unsigned",
    "string": "Text",
    "double": "Double",
    "datetime": "Time",
}
SQL_TYPES = {
    "boolean": "INTEGER",
    "integer": "INTEGER",
    "bigint": "BIGINT",
    "ubigint": "BIGINT",
    "string": "TEXT",
    "double": "DOUBLE",
    "datetime": "INTEGER",
}
NOTICE = "// Made from src/db/schema/schema.tsv.\n"


def read_table(name):
    with open(HERE / name, encoding="utf-8", newline="") as file:
        return list(csv.DictReader(file, delimiter="\t", quoting=csv.QUOTE_NONE))


def record_header(namespace, folder, database, table, columns, defaults):
    names = "".join(
        f'    static constexpr litesql::FieldType {c["column"][0].upper()}{c["column"][1:]}'
        f'{{"{c["column"]}_", "{table}_"}};\n'
        for c in columns
    )
    fields = ""
    for place, c in enumerate(columns):
        if c["column"] == "type":
            continue
        default = defaults.get((namespace, table, c["column"]))
        if default is not None:
            default = f'{{"{default}"}}' if c["kind"] == "string" else f"{{{default}}}"
        kind = f'{CPP_TYPES[c["kind"]]}, {table}, {place}'
        fields += f'    litesql::Field<{kind}> {c["column"]}{default or ""};\n'
    return f"""{NOTICE}#pragma once

#include "db/{folder}/{database}.h"
#include "litesql/Persistent.h"

namespace {namespace} {{

class {table} : public litesql::Persistent {{
public:
    using Database = {database};
    static const litesql::Table table__;
{names}
    // A new record of the open database.
    {table}();
    explicit {table}(litesql::Database* database);
    {table}(litesql::Database* database, const litesql::Record& row);
    {table}(const {table}&);
    {table}({table}&&) noexcept;
    {table}& operator=(const {table}&);
    {table}& operator=({table}&&) noexcept;
    ~{table}() override;

    // The row's key; 0 lets the database choose one.
{fields}}};

}}  // namespace {namespace}
"""


def record_source(table, columns):
    names = ",".join(c["column"] + "_" for c in columns)
    places = "".join(
        f'    {{"type_", litesql::Kind::Class, 0}},\n'
        if c["column"] == "type"
        else f'    {{"{c["column"]}_", litesql::Kind::{COLUMN_KINDS[c["kind"]]},'
        f' offsetof({table}, {c["column"]})}},\n'
        for c in columns
    )
    marks = ",".join("?" for _ in columns)
    return f"""
static constexpr litesql::Column k{table}[] = {{
{places}}};
const litesql::Table {table}::table__{{
    "{table}", "{table}_", "{names}", k{table},
    "INSERT INTO {table}_ ({names}) VALUES ({marks})"}};
{table}::{table}() : {table}(Database::current.get()) {{}}
{table}::{table}(litesql::Database* database) : Persistent(database, table__) {{}}
{table}::{table}(litesql::Database* database, const litesql::Record& row) : {table}(database) {{
    read(row);
}}
{table}::{table}(const {table}&) = default;
{table}::{table}({table}&&) noexcept = default;
{table}& {table}::operator=(const {table}& other) {{
    Persistent::operator=(other);
    return *this;
}}
{table}& {table}::operator=({table}&& other) noexcept {{
    Persistent::operator=(std::move(other));
    return *this;
}}
{table}::~{table}() = default;
"""


def schema_items(tables):
    yield "schema_", "table", "CREATE TABLE schema_ (name_ TEXT, type_ TEXT, sql_ TEXT)"
    for table, columns in tables:
        texts = ["id_ INTEGER PRIMARY KEY"]
        for c in columns[1:]:
            unique = " UNIQUE" if c["unique"] == "1" else ""
            texts.append(f'{c["column"]}_ {SQL_TYPES[c["kind"]]}{unique}')
        yield f"{table}_", "table", f'CREATE TABLE {table}_ ({",".join(texts)})'
    for table, columns in tables:
        for c in columns:
            if c["indexed"] == "1":
                name = f'{table}_{c["column"]}_idx'
                yield name, "index", f'CREATE INDEX {name} ON {table}_ ({c["column"]}_)'


def database_header(namespace, database):
    return f"""{NOTICE}#pragma once

#include <memory>

#include "litesql/Database.h"

namespace {namespace} {{

class {database} : public litesql::Database {{
public:
    using Database::Database;
    std::span<const SchemaItem> getSchema() const override;

    // The one that is open; null while it is closed.
    static std::unique_ptr<{database}> current;
}};

}}  // namespace {namespace}
"""


def database_source(namespace, folder, database, tables):
    includes = "".join(f'#include "db/{folder}/{table}.h"\n' for table, _ in tables)
    records = "".join(record_source(table, columns) for table, columns in tables)
    items = "".join(
        f'    {{"{name}", "{kind}",\n     "{sql}"}},\n' for name, kind, sql in schema_items(tables)
    )
    return f"""{NOTICE}#include "db/{folder}/{database}.h"

{includes}
#pragma GCC diagnostic ignored "-Winvalid-offsetof"  // records have a single base each

namespace {namespace} {{
{records}
static constexpr litesql::Database::SchemaItem kSchema[] = {{
{items}}};

std::unique_ptr<{database}> {database}::current;

std::span<const litesql::Database::SchemaItem> {database}::getSchema() const {{
    return kSchema;
}}

}}  // namespace {namespace}
"""


def import_source():
    rules = "".join(
        "    {" + ", ".join(f'"{value}"' for value in line.values()) + "},\n"
        for line in read_table("import.tsv")
    )
    return f"""// Made from src/db/schema/import.tsv.
#include "db/models/RowImport.h"

static constexpr ImportRule kRules[] = {{
{rules}}};

std::span<const ImportRule> importRules() {{
    return kRules;
}}
"""


def main(folder):
    defaults = {
        (line["namespace"], line["table"], line["column"]): line["default"]
        for line in read_table("schema-defaults.tsv")
    }
    files = {}
    by_database = itertools.groupby(
        read_table("schema.tsv"), key=lambda line: (line["database"], line["namespace"])
    )
    for (database, namespace), lines in by_database:
        tables = [(t, list(c)) for t, c in itertools.groupby(lines, key=lambda c: c["table"])]
        place = FOLDERS.get(namespace, "master")
        for table, columns in tables:
            files[f"{place}/{table}.h"] = record_header(
                namespace, place, database, table, columns, defaults
            )
        files[f"{place}/{database}.h"] = database_header(namespace, database)
        files[f"{place}/{database}.cpp"] = database_source(namespace, place, database, tables)

    files["master/ImportRules.cpp"] = import_source()

    root = pathlib.Path(folder) / "db"
    for old in root.rglob("*.*"):
        if old.relative_to(root).as_posix() not in files:
            old.unlink()
    for name, text in files.items():
        file = root / name
        if not file.exists() or file.read_text(encoding="utf-8") != text:
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(text, encoding="utf-8")
        if name.endswith(".cpp"):
            print(file)


if __name__ == "__main__":
    main(*sys.argv[1:])
