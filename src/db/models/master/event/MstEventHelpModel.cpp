/*
 * Finds help pages by category, and within a category by the content that a page's JSON names.
 */
#include "db/models/master/event/MstEventHelpModel.h"

#include "db/models/Rows.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstEventHelpModel;

std::optional<Model> Model::getOneHelpFromCategory(int category) {
    return findRows<Model>(Category == category).first();
}

std::vector<Model> Model::getAllHelpFromCategory(int category) {
    return findRows<Model>(Category == category).all();
}

std::optional<Model> Model::getOneHelpFromFilterCondition(int category, int contentId) {
    for (const Model& help : getAllHelpFromCategory(category)) {
        // The content id is only in the JSON, so the query can't filter by it. Pages without
        // readable JSON are passed over, and the first match wins.
        const JsonTree tree(help.etcJson);
        if (tree && ServerObject(tree).integer("content_id") == contentId) {
            return help;
        }
    }
    return std::nullopt;
}
