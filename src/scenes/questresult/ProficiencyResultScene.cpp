#include "scenes/questresult/ProficiencyResultScene.h"

#include <algorithm>

#include "data/deck/Deck.h"
#include "data/growth/LimitBreakBoard.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "sound/SoundManager.h"
#include "text/quest_result.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mapgame_proficiency_result.h"
#include "ui/layout/questresult.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;
using engine::Sprite;
using namespace rzlayout::mapgame_proficiency_result;

namespace {

constexpr int kSlots = 5;
constexpr int kNumberFont = 27;

const QuestResultParameter& quest() {
    return QuestResultParameter::getInstance();
}

Sprite* add(engine::Node* parent, const std::string& file, const Point& place) {
    Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(file);
    sprite->setPosition(place);
    parent->addChild(sprite);
    return sprite;
}

}  // namespace

bool ProficiencyResultScene::isNeeded() {
    return MstAreaModel::isMapGameQuest(quest().quest().areaId) &&
           quest().isProficiencyResultReplaceScene();
}

void ProficiencyResultScene::initLogic() {
    std::vector<int64_t> ids;
    for (int slot = 0; slot < kSlots; ++slot) {
        if (const DeckCharacter& character = quest().deck().getCharacterData(slot)) {
            ids.push_back(character->characterId);
        }
    }
    loadResources(this, m_resources, RESOURCE_CHARACTERS, ids,
                  {this, &ProficiencyResultScene::build});
}

void ProficiencyResultScene::build() {
    setTouchEnabled(true);
    addHeader();
    Sprite* const background =
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::questresult::BACKGROUND);
    background->setColor({96, 96, 96});
    getBaseLayer()->addChild(background);
    setSceneTitle(rzresource::quest_result::CLEAR_REWARDS);
    add(getBaseLayer(), PROFICIENCY_TOTAL_INFO_BOX_TEX.getFilename(),
        PROFICIENCY_TOTAL_INFO_BOX_TEX.getPoint());
    add(getBaseLayer(), PROFICIENCY_DECK_CAPTION_BG_TEX.getFilename(),
        PROFICIENCY_DECK_CAPTION_BG_TEX.getPoint());
    Point place = PROFICIENCY_TEX_SPRITE_BASIC_POINT.getPoint();
    int gain = 0;
    for (int slot = 0; slot < kSlots; ++slot) {
        addMember(slot, place);
        place.y -= PROFICIENCY_TEX_SPRITE_BASIC_POINT_OFFSET.getPoint().y;
        gain = std::max(gain, m_members.back().last - m_members.back().shown);
    }
    if (RZLabelAtlas* const total = RZLabelAtlas::create(std::to_string(gain), kNumberFont)) {
        total->setAnchorPoint({1, 0});
        total->setPosition(PROFICIENCY_POINT_LABEL_STRING.getPoint());
        getBaseLayer()->addChild(total);
    }

    m_steps.add({.begin = [this] { m_sound = SoundManager::playLoopSE("se_result_exp_gauge.ogg"); },
                 .isOver = [this](bool) { return rise(); }});
    m_steps.add({.begin = [this] { SoundManager::stopSE(m_sound); },
                 .isOver = [](bool isTapped) { return isTapped; }});
    m_steps.add({.begin = [this] { replaceScene(m_next()); }});
}

void ProficiencyResultScene::addMember(int slot, const Point& place) {
    constexpr int kFrames = 60;
    Member& member = m_members.emplace_back();
    engine::Node* const row = engine::Node::create();
    row->setPosition(place);
    getBaseLayer()->addChild(row);
    add(row, PROFICIENCY_DECK_CHARA_FRAME_BG_TEX.getFilename(), {});
    const DeckCharacter& character = quest().deck().getCharacterData(slot);
    if (!character) {
        add(row, PROFICIENCY_CREW_WANTED_FRAME_BG_TEX.getFilename(), {});
        return;
    }
    const std::string picture =
        formatText(PROFICIENCY_CHARA_FRAME_R_TEX.getFilename(), character->characterId);
    add(row, picture, {})->setScale(0.5f);
    const int most = character->getMaxProficiency();
    add(row,
        most < 1 ? PROFICIENCY_NOT_SETTING_CHARA_FRAME_TEX.getFilename()
                 : PROFICIENCY_ON_SETTING_CHARA_FRAME_TEX.getFilename(),
        {});
    if (most < 1) {
        return;
    }
    member.last = std::min(character->proficiency, most);
    member.shown =
        std::clamp(quest().getDeckProficiencyByCharacterId(character->characterId), 0, member.last);
    member.step = (member.last - member.shown) / kFrames + 1;
    const LimitBreakBoard board(*character, LimitBreakBoard::Means::self(), Clock::wallSeconds());
    for (const LimitBreakBoard::Cell& cell : board.getCells()) {
        if (cell.price.proficiency > 0 && !cell.isLock) {
            member.thresholds.push_back(cell.price.proficiency);
        }
    }
    std::ranges::sort(member.thresholds);
    const Point gauge = PROFICIENCY_DECK_LIST_GAUGE_POINT.getPoint();
    member.gauge = add(row, PROFICIENCY_DECK_LIST_GAUGE_TEX.getFilename(),
                       PROFICIENCY_DECK_LIST_GAUGE_TEX.getPoint() - Point{gauge.x, 2 * gauge.y});
    member.gauge->setAnchorPoint({0, 0.5f});
    add(row, PROFICIENCY_REST_PARAM_WORD_TEX.getFilename(),
        PROFICIENCY_REST_PARAM_WORD_TEX.getPoint());
    member.rest = RZLabelAtlas::create("0", kNumberFont);
    if (member.rest) {
        member.rest->setAnchorPoint({1, 0.5f});
        member.rest->setPosition(PROFICIENCY_STRING_CHARA_REST_POINT.getPoint() - Point{0, 10});
        row->addChild(member.rest);
    }
    show(member);
}

// The way from one limit break to the next; full after the last.
void ProficiencyResultScene::show(const Member& member) {
    const auto next = std::ranges::upper_bound(member.thresholds, member.shown);
    const bool isFull = next == member.thresholds.end();
    const int before = next == member.thresholds.begin() ? 0 : *std::prev(next);
    const float share =
        isFull ? 1 : static_cast<float>(member.shown - before) / static_cast<float>(*next - before);
    member.gauge->setScaleX(share);
    if (member.rest) {
        member.rest->setString(std::to_string(isFull ? 0 : *next - member.shown));
    }
}

bool ProficiencyResultScene::rise() {
    bool isOver = true;
    for (Member& member : m_members) {
        if (member.gauge && member.shown < member.last) {
            member.shown = std::min(member.shown + member.step, member.last);
            show(member);
            isOver = false;
        }
    }
    return isOver;
}
