/*
 * Shows a fight's total as a film that counts up, and below it a plate with damage, life and three
 * bonus factors. init() builds all of this at once. isCounted() tells when the film is over, and
 * celebrateRecord() adds another film if the score is a record. Neither checks the other, so the
 * order is up to the caller.
 */
#include "scenes/arena/ScorePanel.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;

namespace {

constexpr float kScoreCenter = 160;

// The anchor is at the middle of the left edge, so the place is where the picture begins and its
// width leads to what follows it.
Sprite* add(Node* parent, const std::string& name, const engine::Point& place) {
    Sprite* const sprite =
        UtilityForLayout::safeCreateForCCSprite("assault_rumble_result_" + name + ".png");
    sprite->setAnchorPoint({0, 0.5f});
    sprite->setPosition(place);
    parent->addChild(sprite);
    return sprite;
}

// Its lowest ten digits. Each length has a film, whose pictures they take the place of.
RZSSPlayer* createTotal(int64_t total) {
    constexpr int64_t kMost = 10'000'000'000;
    const std::string digits = std::to_string(total % kMost);
    RZSSTextureChangeData changes;
    for (size_t i = 0; i < digits.size(); ++i) {
        // A digit's picture is named with as many zeros as its position from the right. For 305,
        // the 3 replaces "000", the 0 replaces "00" and the 5 replaces "0", in the film named
        // "000".
        changes.emplace_back(
            "assault_rumble_result_score_dummy_" + std::string(digits.size() - i, '0') + ".png",
            formatText("assault_rumble_result_score_num_%d.png", digits[i] - '0'));
    }
    return RZSSPlayer::create(
        "assault_rumble_result_score_num_" + std::string(digits.size(), '0') + ".ssd", 1, changes);
}

}  // namespace

ScorePanel* ScorePanel::create(const FightOutcome::Score& score) {
    return engine::make<ScorePanel>(score);
}

bool ScorePanel::init(const FightOutcome::Score& score) {
    constexpr float kTotalHeight = 250;
    constexpr float kDetailHeight = 60;
    constexpr float kRows[]{47, 31, 15.6f};
    constexpr float kGrow = 0.2f;
    constexpr auto kDigits = RZCompactLabelAtlas::YELLOW_NUMBER;
    if (!Node::init()) {
        return false;
    }
    m_isRecord = score.isRecord;
    m_total = createTotal(score.total);
    if (m_total) {
        m_total->setPosition({kScoreCenter, kTotalHeight});
        addChild(m_total);
    }

    Sprite* const panel =
        UtilityForLayout::safeCreateForCCSprite("assault_rumble_result_detail_base.png");
    panel->setPosition({kScoreCenter, kDetailHeight});
    // The plate starts with no height and unfolds in 0.2 seconds, together with the rows that are
    // its children.
    panel->setScaleY(0);
    panel->runAction(engine::ScaleTo::create(kGrow, 1));
    addChild(panel);
    add(panel, "detail_damage", {14, kRows[0]});
    RZCompactLabelAtlas::add(panel, score.damage, kDigits, {190, kRows[0]});
    add(panel, "detail_life", {14, kRows[1]});
    RZCompactLabelAtlas::add(panel, score.health, kDigits, {190, kRows[1]});
    add(panel, "detail_bonus", {14, kRows[2]});
    const std::tuple<const char*, float, float> factors[]{
        {"detail_bonus_lv", 85, score.levelFactor},
        {"detail_bonus_clear", 158.5f, score.winFactor},
        {"detail_bonus_member", 218.5f, score.characterFactor}};
    for (const auto& [name, x, factor] : factors) {
        // The sign and the number follow the name's measured width. A name 40 wide at 85 puts the
        // sign at 126.5 and the number at 135.5.
        const float width = add(panel, name, {x, kRows[2]})->getContentSize().width;
        add(panel, "detail_bonus_times", {x + width + 1.5f, kRows[2]});
        RZCompactLabelAtlas::add(panel, formatText("%.2f", factor), kDigits,
                                 {x + width + 10.5f, kRows[2]}, {0, 0.5f});
    }
    return true;
}

bool ScorePanel::isCounted() const {
    // A missing film counts as finished, or a caller that waits for it would never go on.
    return !m_total || m_total->isEndOfAnimation();
}

void ScorePanel::celebrateRecord() {
    constexpr float kHeight = 200;
    // Without a record this does nothing. With one, each call adds a new film, so one call is
    // enough.
    if (m_isRecord) {
        RZSSPlayer* const record =
            UtilityForLayout::safeCreateForSSPlayer("assault_rumble_result_score_newrecord.ssd");
        record->setLoop(1);
        record->setPosition({kScoreCenter, kHeight});
        addChild(record);
    }
}
