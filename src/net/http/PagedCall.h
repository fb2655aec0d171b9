#pragma once

#include "db/models/PageImport.h"
#include "framework/core/Clock.h"
#include "net/http/ServerCall.h"

// A list that the game server hands out in pages. As a part of a batch the pages come side by side
// once the first is there, otherwise one after another.
struct PagedCall {
    std::string path;
    int batchTag = 0;
};

// Once all pages are there, "read" gets them together, in order; until then nothing changes, so
// that a download that breaks off leaves no half list. What it stores is stored together.
using PageReader = std::function<void(const std::vector<JsonTree>& pages)>;
void callPages(RZHttpAgent& agent, const PagedCall& call, PageReader read, AsyncCallback done);

// Replaces a whole table. A page without the list counts as an empty one.
template <class Model>
void replaceTable(const std::vector<JsonTree>& pages, const char* listName) {
    static yajl_val_s empty{.type = yajl_t_array, .u = {}};
    for (const JsonTree& page : pages) {
        const yajl_val list = ServerObject(page).member(listName);
        importPage<Model>(YAJL_IS_ARRAY(list) ? list : &empty, &page == &pages.front());
    }
    if constexpr (requires { Model::setLastSyncTimestamp(0); }) {
        Model::setLastSyncTimestamp(Clock::wallSeconds());
    }
}

template <class Model>
void downloadTable(RZHttpAgent& agent, const std::string& path, const char* listName, int batchTag,
                   AsyncCallback done) {
    callPages(
        agent, {path, batchTag},
        [listName](const std::vector<JsonTree>& pages) { replaceTable<Model>(pages, listName); },
        std::move(done));
}
