#pragma once

#include "db/models/PageImport.h"
#include "framework/core/Clock.h"
#include "net/http/ServerCall.h"

// A list that the game server hands out in pages. As a part of a batch the pages come side by side
// once the first is there, otherwise one after another. Until all are there nothing changes, so
// that a download that breaks off leaves the old list.
struct PagedCall {
    std::string path;
    const char* listName;
    int batchTag = 0;
    // For lists that are asked for with more than a page's number.
    std::function<std::string(size_t page)> body = {};
    // What tells in the first reply how many there are.
    const char* countName = "page_total";
    // As in ServerCall.
    HTTPERROR_HANDLING_TYPE errorHandling = HTTPERROR_HANDLING_NOTICE;
    std::map<int, HTTPERROR_HANDLING_TYPE> statusHandling = {};
    std::function<std::optional<ASYNC_RESULT>(const RZHttpError&)> judge = {};
};

// What becomes of the entries. A long list takes several frames.
struct ListStore {
    std::function<void()> begin;
    std::function<void(yajl_val entry)> add;
    std::function<void(const std::vector<JsonTree>& pages)> end;
};
void callPages(RZHttpAgent& agent, const PagedCall& call, ListStore store, AsyncCallback done);

// Replaces a whole table; "end" is for what else the reply tells. A table that was left half counts
// as dirty, or is downloaded at each start.
template <class Model>
void downloadTable(RZHttpAgent& agent, const PagedCall& call, AsyncCallback done,
                   std::function<void(const std::vector<JsonTree>& pages)> end = {}) {
    constexpr bool kHasState = requires {
        Model::getOpenUpdates();
    };
    // What is changed while the pages come may be missing in them.
    const auto openUpdates = std::make_shared<int>(0);
    if constexpr (kHasState) {
        *openUpdates = Model::getOpenUpdates();
    }
    const auto begin = [openUpdates] {
        if constexpr (kHasState) {
            *openUpdates = std::max(Model::getOpenUpdates() - *openUpdates, 0);
        }
        beginImport<Model>();
        // Storing takes several frames, in which others may begin or end.
        if constexpr (kHasState) {
            *openUpdates -= Model::getOpenUpdates();
        }
    };
    const auto endImport = [openUpdates, end = std::move(end)](const std::vector<JsonTree>& pages) {
        if constexpr (kHasState) {
            Model::setLastSyncTimestamp(Clock::wallSeconds(),
                                        std::max(*openUpdates + Model::getOpenUpdates(), 0));
        }
        if (end) {
            end(pages);
        }
    };
    const auto add = [](yajl_val entry) { Model::insertFromJson(entry); };
    callPages(agent, call, {begin, add, endImport}, std::move(done));
}
