#include "db/models/master/event/MstEventHelpModel.h"

#include "db/models/Rows.h"
#include "db/models/ServerObject.h"
#include "framework/json/Parser.h"

using Model = MstEventHelpModel;

std::optional<Model> Model::getOneHelpFromCategory(int category) {
    return findRows<Model>(Category == category).first();
}

std::vector<Model> Model::getAllHelpFromCategory(int category) {
    return findRows<Model>(Category == category).all();
}

std::optional<Model> Model::getOneHelpFromFilterCondition(int category, int contentId) {
    for (const Model& help : getAllHelpFromCategory(category)) {
        rizud::alt_json::Parser parser;
        if (parser.parse(help.etcJson->c_str()) == 0 &&
            ServerObject(parser.root).integer("content_id") == contentId) {
            return help;
        }
    }
    return std::nullopt;
}
