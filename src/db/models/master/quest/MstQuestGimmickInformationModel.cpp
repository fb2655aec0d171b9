/*
 * Turns the gimmick row of a quest into what can be shown battle by battle.
 * getGimmickInformationFromQuestId finds the row and parses its JSON, readWaves walks the battles,
 * and readWave fills one Wave for each pattern of a battle. Solo and co-op quests differ in how a
 * wave gets its name and in how the waves are ordered.
 */
#include "db/models/master/quest/MstQuestGimmickInformationModel.h"

#include <algorithm>
#include <charconv>
#include <tuple>

#include "db/models/Rows.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstQuestGimmickInformationModel;
using Wave = Model::Wave;
using rizud::alt_json::readIds;
using rizud::alt_json::readTexts;

namespace {

// "2_Second" is the second battle of a co-op quest.
void nameCoopWave(Wave& wave, const std::string& key) {
    // "2_Second" gives number 2 and name "Second"; in "2_Second_B" the second underscore ends the
    // name, so "_B" is dropped. Without an underscore, number stays 0 and name stays empty.
    const size_t end = key.find('_');
    if (end != std::string::npos) {
        std::from_chars(key.data(), key.data() + end, wave.number);  // a wrong one stays 0
        wave.name = key.substr(end + 1, key.find('_', end + 1) - end - 1);
    }
}

// Leaves name, number and pattern to readWaves, since they come from the battle's key and place,
// not from this object.
void readWave(Wave& wave, yajl_val value) {
    const ServerObject json(value);
    wave.levelConditionText = json.text("level_condition_text");
    wave.layout = json.text("layout");
    wave.enemyStatuses = readTexts(json.member("enemy_statuses"));
    wave.minTrailLevel = static_cast<int>(json.integer("min_trail_level"));
    wave.maxTrailLevel = static_cast<int>(json.integer("max_trail_level"));
    // Gimmicks have names that begin with the number of their trigger.
    for (const auto& [name, gimmick] : objectMembers(value)) {
        // One digit is read: '4' gives 4, which is stored at index 3. Ordinary members fail the
        // range check, as 'l' of "layout" gives 60.
        const int trigger = name[0] - '0';
        if (trigger >= 1 && trigger <= Model::TRIGGERS && YAJL_IS_OBJECT(gimmick)) {
            const ServerObject members(gimmick);
            wave.gimmicks[trigger - 1].push_back({readIds(members.member("icon")),
                                                  readTexts(members.member("texts")),
                                                  readTexts(members.member("condition_texts"))});
        }
    }
}

std::vector<Wave> readWaves(yajl_val root, bool isCoop) {
    std::vector<Wave> waves;
    for (const auto& [key, battle] : objectMembers(root)) {
        const auto patterns = arrayItems(battle);
        for (size_t pattern = 0; pattern < patterns.size(); ++pattern) {
            // This reference is good until the next emplace_back, so the wave is filled completely
            // within one pass.
            Wave& wave = waves.emplace_back();
            readWave(wave, patterns[pattern]);
            if (isCoop) {
                nameCoopWave(wave, key);
            } else {
                wave.name = key;
                // Levels already tell patterns apart.
                wave.pattern = patterns.size() > 1 && wave.minTrailLevel <= 0
                                   ? static_cast<int>(pattern) + 1
                                   : 0;
            }
        }
    }
    if (isCoop) {
        // Stable, so the patterns of one battle, which share a number, keep the order of their
        // array.
        std::ranges::stable_sort(waves, {}, &Wave::number);
    }
    // One wave with a level is enough to sort them all by level, then name, then pattern: 30 "A",
    // 10 "B", 10 "A" become 10 "A", 10 "B", 30 "A". Waves without a level have 0 and come before
    // these.
    if (std::ranges::any_of(waves, [](const Wave& wave) { return wave.minTrailLevel > 0; })) {
        std::ranges::stable_sort(waves, {}, [](const Wave& wave) {
            return std::tuple(wave.minTrailLevel, wave.name, wave.pattern);
        });
    }
    return waves;
}

}  // namespace

Model::Information Model::getGimmickInformationFromQuestId(int questId, bool isCoop) {
    const auto row = findRows<Model>(QuestId == questId).first();
    // A quest without a row gets an empty tree and leaves by the same way as one whose JSON gives
    // no tree: with questId 0.
    const JsonTree gimmicks = row ? JsonTree(row->gimmickJson) : JsonTree();
    if (!gimmicks) {
        return {};
    }
    return {row->questId, readIds(row->recommendCharacterIdsJson), readWaves(gimmicks, isCoop)};
}

std::vector<int64_t> Model::getRecommendCharacterIdsFromQuestId(int questId) {
    return readIds(
        findRows<Model>(QuestId == questId).first(&Model::recommendCharacterIdsJson, ""));
}
