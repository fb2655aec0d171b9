/*
 * Answers which co-op season counts at a given moment and which special rules it has. The static
 * lookups filter the season table by time, some by the days of play and some by the longer display
 * period, which also has a later end. A found season then tells its remaining minutes and hands
 * out its rules, which are parsed and sorted anew from the row's JSON on each call.
 */
#include "db/models/master/coop/MstCoopAdventureModel.h"

#include <algorithm>
#include <tuple>

#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "db/models/TextCode.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

namespace {

using Model = MstCoopAdventureModel;
using Rule = Model::Rule;

constexpr int64_t kWeek = 7 * 86400;
// In the order of the values of Rule::TYPE from 0 up, since codeOf gets TYPE_TRADEMARK as the
// first code.
constexpr const char* kRuleTypes[] = {"CoopAdventure::Rule::Trademark", "CoopAdventure::Rule::Type",
                                      "CoopAdventure::Rule::PiratesStyle"};

litesql::Expr isDisplayed(int64_t now) {
    return isOpen(now, Model::StartAt, Model::DisplayEndAt);
}

// Rules with more targets come first among equals.
auto orderOf(const Rule& rule) {
    // Compared from left to right: no lottery rate (false) before one, then type, then first
    // target, with -1 for no targets. The count is negated so that more targets sort first: 3
    // targets give -3, ahead of -1 for a single one.
    return std::tuple(!rule.lotteryRate.empty(), rule.type,
                      rule.targets.empty() ? -1 : rule.targets.front(),
                      -static_cast<int>(rule.targets.size()));
}

std::vector<Rule> readRules(const std::string& json) {
    const JsonTree tree(json);
    std::vector<Rule> rules;
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject object(item);
        Rule rule{codeOf(object.text("type"), kRuleTypes, Rule::TYPE_TRADEMARK, Rule::TYPE_UNKNOWN),
                  rizud::alt_json::readIds(object.member("targets"))};
        for (const yajl_val effect : object.items("effects")) {
            const ServerObject values(effect);
            rule.attack = values.text("attack");
            rule.stamina = values.text("stamina");
            rule.skillInterval = values.text("skill_interval");
            rule.lotteryRate = values.text("lottery_rate");
            rule.bossCategory = static_cast<int>(values.integer("boss_category", -1));
        }
        // A type that kRuleTypes doesn't list is dropped here, so callers never get TYPE_UNKNOWN.
        if (rule.type != Rule::TYPE_UNKNOWN) {
            rules.push_back(std::move(rule));
        }
    }
    std::ranges::stable_sort(rules, {}, orderOf);
    return rules;
}

}  // namespace

std::optional<Model> Model::createModel(int64_t seasonId) {
    return findRows<Model>(ServerId == seasonId).first();
}

std::optional<Model> Model::getAvailableModel(int64_t now) {
    return findRows<Model>(isOpen<Model>(now)).first();
}

std::optional<Model> Model::getNextAvailableModel(int64_t now) {
    // Both ends count: a season that starts exactly now or exactly 604800 seconds from now is
    // found.
    return findRows<Model>(StartAt >= now && StartAt <= now + kWeek).first();
}

std::optional<Model> Model::getDisplayAvailableModel(int64_t now) {
    return findRows<Model>(StartAt > now || isDisplayed(now)).first();
}

bool Model::hasAvailableModelWithDisplayPeriod(int64_t now) {
    return findRows<Model>(isDisplayed(now)).isExist();
}

int Model::getCurrentSeasonCode(int64_t now) {
    return findRows<Model>(isDisplayed(now)).first(&Model::seasonCode, 1);
}

Model::EVENT_CATEGORY Model::getCurrentEventCategory(int64_t now) {
    return static_cast<EVENT_CATEGORY>(
        findRows<Model>(isDisplayed(now)).first(&Model::eventCategory, EVENT_CATEGORY_NONE));
}

bool Model::isPeriodHolding(int64_t now) const {
    return isOpen(now, *this);
}

bool Model::isPeriodDisplaying(int64_t now) const {
    return isOpen(now, startAt, displayEndAt);
}

bool Model::isNextDisplaying(int64_t now) const {
    return startAt->timeStamp() > now;
}

int Model::getStartingTimeMinute(int64_t now) const {
    // Whole minutes, rounded down: 150 seconds before the start give 2, and the last 59 seconds
    // give 0.
    return static_cast<int>(std::max<int64_t>(startAt->timeStamp() - now, 0) / 60);
}

int Model::getLimitTimeMinute(int64_t now) const {
    const int64_t left = endAt->timeStamp() - now;
    // The check matters before the start, when the end is also ahead and would otherwise give a
    // positive number.
    return isPeriodHolding(now) ? static_cast<int>(std::max<int64_t>(left, 0) / 60) : 0;
}

std::vector<Rule> Model::getCurrentRules() const {
    return readRules(currentRulesJson);
}

std::vector<Rule> Model::getNextRules() const {
    return readRules(nextRulesJson);
}
