#pragma once

#include "framework/json/JsonTree.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"

// Empties a table for a complete download. It then counts as dirty until the model's
// setLastSyncTimestamp() ends that.
template <class Model>
void beginImport() {
    if constexpr (requires { Model::setDirty(); }) {
        Model::setDirty();
    }
    if constexpr (requires { Model::deleteAll(); }) {
        Model::deleteAll();
    } else {
        litesql::deleteFrom<Model>();
    }
}

// Takes over one page of such a download, whole or not at all; false, with nothing changed, when it
// is no array.
template <class Model>
bool importPage(yajl_val entries, bool isFirst) {
    if (!YAJL_IS_ARRAY(entries)) {
        return false;
    }
    litesql::Transaction transaction(Model::Database::current.get());
    if (isFirst) {
        beginImport<Model>();
    }
    for (const yajl_val entry : arrayItems(entries)) {
        Model::insertFromJson(entry);
    }
    transaction.commit();
    return true;
}
