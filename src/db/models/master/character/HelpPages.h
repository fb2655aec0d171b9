#pragma once

#include <algorithm>
#include <optional>

#include "db/models/MasterTable.h"
#include "framework/json/JsonText.h"

// The first page of a help table that is for an id, by a column with the ids of each page.
template <class Page>
std::optional<Page> findHelpPage(auto shownFor, int id) {
    for (const Page& page : masterTable<Page>().all()) {
        if (id > 0 && std::ranges::count(rizud::alt_json::readIds(page.*shownFor), id)) {
            return page;
        }
    }
    return std::nullopt;
}
