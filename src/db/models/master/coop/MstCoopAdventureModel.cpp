#include "db/models/master/coop/MstCoopAdventureModel.h"

#include <algorithm>
#include <tuple>

#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "db/models/TextCode.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

namespace {

using Model = MstCoopAdventureModel;
using Rule = Model::Rule;

constexpr int64_t kWeek = 7 * 86400;
constexpr const char* kRuleTypes[] = {"CoopAdventure::Rule::Trademark", "CoopAdventure::Rule::Type",
                                      "CoopAdventure::Rule::PiratesStyle"};

litesql::Expr isDisplayed(int64_t now) {
    return isOpen(now, Model::StartAt, Model::DisplayEndAt);
}

// Rules with more targets come first among equals.
auto orderOf(const Rule& rule) {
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

std::optional<Model> Model::getAvailableModel() {
    return findRows<Model>(isOpen<Model>(Clock::wallSeconds())).first();
}

std::optional<Model> Model::getNextAvailableModel() {
    const int64_t now = Clock::wallSeconds();
    return findRows<Model>(StartAt >= now && StartAt <= now + kWeek).first();
}

std::optional<Model> Model::getDisplayAvailableModel() {
    const int64_t now = Clock::wallSeconds();
    return findRows<Model>(StartAt > now || isDisplayed(now)).first();
}

bool Model::hasAvailableModelWithDisplayPeriod() {
    return findRows<Model>(isDisplayed(Clock::wallSeconds())).isExist();
}

int Model::getCurrentSeasonCode() {
    return findRows<Model>(isDisplayed(Clock::wallSeconds())).first(&Model::seasonCode, 1);
}

Model::EVENT_CATEGORY Model::getCurrentEventCategory() {
    return static_cast<EVENT_CATEGORY>(findRows<Model>(isDisplayed(Clock::wallSeconds()))
                                           .first(&Model::eventCategory, EVENT_CATEGORY_NONE));
}

bool Model::isPeriodHolding() const {
    return isOpen(Clock::wallSeconds(), *this);
}

bool Model::isPeriodDisplaying() const {
    return isOpen(Clock::wallSeconds(), startAt, displayEndAt);
}

bool Model::isNextDisplaying() const {
    return startAt->timeStamp() > Clock::wallSeconds();
}

int Model::getStartingTimeMinute() const {
    return static_cast<int>(std::max<int64_t>(startAt->timeStamp() - Clock::wallSeconds(), 0) / 60);
}

int Model::getLimitTimeMinute() const {
    const int64_t left = endAt->timeStamp() - Clock::wallSeconds();
    return isPeriodHolding() ? static_cast<int>(std::max<int64_t>(left, 0) / 60) : 0;
}

std::vector<Rule> Model::getCurrentRules() const {
    return readRules(currentRulesJson);
}

std::vector<Rule> Model::getNextRules() const {
    return readRules(nextRulesJson);
}
