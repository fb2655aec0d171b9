/*
 * Turns a JSON list of hints, given as text or read from the bundled tips.json, into Tip values in
 * the order of the list.
 */
#include "battle/menus/Tips.h"

#include "framework/json/ServerObject.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {

std::vector<Tip> parseTips(const std::string& json) {
    std::vector<Tip> tips;
    const JsonTree tree(json);
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject tip(item);
        tips.push_back({tip.text("title"), tip.text("image"), tip.text("body")});
    }
    return tips;
}

std::vector<Tip> loadTips() {
    return parseTips(UtilityForFile::getFileContents("tips.json"));
}

}  // namespace Quest
