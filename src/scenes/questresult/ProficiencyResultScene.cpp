/*
 * Shows how the quest raised the proficiency of the crew, one row for each of five slots.
 * initLogic loads the characters' resources, and build then lays everything out and queues the
 * steps: the total slides in and counts up, the crew slides in, the gauges rise, and a tap leads
 * to the next scene. Each member moves from the value before the quest to the one after it, and
 * its gauge is redrawn from the shown value. All members are added before the steps run, since the
 * end of a celebration refers back to its member.
 */
#include "scenes/questresult/ProficiencyResultScene.h"

#include <algorithm>

#include "data/deck/Deck.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "sound/SoundManager.h"
#include "text/quest_result.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mapgame_proficiency_result.h"
#include "ui/layout/questresult.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Point;
using engine::Sprite;
using namespace rzlayout::mapgame_proficiency_result;

namespace {

constexpr int kSlots = 5;
// A divisor for the pieces in which numbers grow: with one added to each piece, a count takes at
// most about this many calls.
constexpr int kFrames = 60;  // for what is counted

const QuestResultParameter& quest() {
    return QuestResultParameter::getInstance();
}

RZSSPlayer* play(engine::Node* parent, const rzlayout::Layout& film, const Point& place, int loop) {
    // Null if the film can't be created; then nothing is added to the parent. The films that go on
    // shining in showEnd pass 0 as the loop.
    RZSSPlayer* const player = RZSSPlayer::create(film.getFilename(), loop);
    if (player) {
        player->setPosition(place);
        parent->addChild(player, 1);
    }
    return player;
}

// Some places in a row are counted downwards.
Point mirrored(const rzlayout::Layout& place) {
    // A layout point of 10, 20 becomes 10, -20.
    return {place.getPoint().x, -place.getPoint().y};
}

// As much of him as fits the row.
void addFigure(engine::Node* row, int characterId) {
    const std::string small = formatText(PROFICIENCY_CHARA_FRAME_R_TEX.getFilename(), characterId);
    // The small picture is preferred. The larger one stands in for it with a lower scale and a
    // shift of 15 to the left. If no masked node can be made, the row stays without a figure.
    const bool isSmall = UtilityForFile::isExistFile(small);
    if (engine::Node* const masked = CCMask::createFromMiddle(
            PROFICIENCY_CHARA_FRAME_R2_TEX_MASK.getFilename(),
            isSmall ? small : formatText(PROFICIENCY_CHARA_FRAME_R2_TEX.getFilename(), characterId),
            {}, isSmall ? 0.5f : 0.45f)) {
        masked->setPosition({isSmall ? 0.f : -15.f, 0});
        row->addChild(masked);
    }
}

}  // namespace

bool ProficiencyResultScene::isNeeded() {
    return MstAreaModel::isMapGameQuest(quest().quest().areaId) &&
           quest().isProficiencyResultReplaceScene();
}

void ProficiencyResultScene::initLogic() {
    std::vector<int64_t> ids;
    // Empty slots have nothing to load and are skipped here, but build still gives them a row.
    for (int slot = 0; slot < kSlots; ++slot) {
        if (const DeckCharacter& character = quest().deck().getCharacterData(slot)) {
            ids.push_back(character->characterId);
        }
    }
    // The rows are built only after loading, because addFigure chooses a picture by whether its
    // file exists.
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
    addNames();
    addTotal();
    getBaseLayer()->addChild(m_crew = engine::Node::create());
    addPicture(*m_crew, PROFICIENCY_DECK_CAPTION_BG_TEX.getFilename(),
               PROFICIENCY_DECK_CAPTION_BG_TEX.getPoint(), 0);
    // Each slot lies one offset below the one before, so the third is two offsets under the first.
    Point place = PROFICIENCY_TEX_SPRITE_BASIC_POINT.getPoint();
    for (int slot = 0; slot < kSlots; ++slot) {
        addMember(slot, place);
        place.y -= PROFICIENCY_TEX_SPRITE_BASIC_POINT_OFFSET.getPoint().y;
    }
    // The handle of the looping sound is kept in m_sound, so every start needs its stop before the
    // next start. The steps below keep to that for both counts.
    const auto playSound = [this] { m_sound = SoundManager::playLoopSE("se_system_gauge.ogg"); };
    const auto stopSound = [this] { SoundManager::stopSE(m_sound); };
    // slideIn hides its part right now, while the steps are still being queued; only the movement
    // waits for its turn. The crew is therefore invisible while the total counts.
    m_steps.add(slideIn(m_totalBox));
    m_steps.add({.begin = [this] {
        play(m_totalBox, PROFICIENCY_NAME_LABEL_SSD, PROFICIENCY_NAME_LABEL_SSD.getPoint(), 1);
    }});
    // Here isOver does the work as well: each call counts one piece further and tells whether the
    // end is reached. Taps are ignored and can't shorten the count.
    m_steps.add({.begin = playSound, .isOver = [this](bool) { return countTotal(); }});
    m_steps.add({.begin = stopSound});
    m_steps.add(slideIn(m_crew));
    // Members who were full before the quest begin to shine at once. The next step calls showEnd
    // again for those who became full while rising.
    m_steps.add({.begin =
                     [this, playSound] {
                         playSound();
                         std::ranges::for_each(m_members, showEnd);
                     },
                 .isOver = [this](bool) { return rise(); }});
    m_steps.add({.begin =
                     [this, stopSound] {
                         stopSound();
                         std::ranges::for_each(m_members, showEnd);
                     },
                 .isOver = [](bool isTapped) { return isTapped; }});
    m_steps.add({.begin = [this] { replaceScene(m_next()); }});
    scheduleUpdate();
}

StepQueue::Step ProficiencyResultScene::slideIn(engine::Node* part) {
    // The step is over when no action runs on the part any more. This relies on begin having
    // started the slide before isOver is asked.
    part->setVisible(false);
    return {.begin =
                [part] {
                    part->setVisible(true);
                    UIAnimation::slidIn(part);
                },
            .isOver = [part](bool) { return part->getRunningActionCount() == 0; }};
}

// ---- what the quest is worth ----

void ProficiencyResultScene::addTotal() {
    const auto row = MstQuestModel::getQuestModel(quest().quest().questId);
    // A quest without a row in the master data counts as worth 0.
    m_total = row ? row->availableProficiency.value() : 0;
    getBaseLayer()->addChild(m_totalBox = engine::Node::create());
    addPicture(*m_totalBox, PROFICIENCY_TOTAL_INFO_BOX_TEX.getFilename(),
               PROFICIENCY_TOTAL_INFO_BOX_TEX.getPoint(), 0);
    m_totalLabel = RZLabelAtlas::create("0", RZLabelAtlas::FONT_TYPE_NUMBER_20);
    // Anchored at the right, so that the number grows to the left as digits are added.
    m_totalLabel->setAnchorPoint({1, 0});
    m_totalLabel->setPosition(PROFICIENCY_POINT_LABEL_STRING.getPoint());
    m_totalBox->addChild(m_totalLabel);
}

bool ProficiencyResultScene::countTotal() {
    // A total of 100 grows by 100 / 60 + 1 = 2 a call and is reached after 50 calls. The added 1
    // keeps totals below 60 moving, and the minimum stops the last piece from overshooting; a
    // total of 0 is over at the first call.
    m_shownTotal = std::min(m_shownTotal + m_total / kFrames + 1, m_total);
    m_totalLabel->setString(std::to_string(m_shownTotal));
    return m_shownTotal == m_total;
}

// ---- the crew ----

void ProficiencyResultScene::addMember(int slot, const Point& place) {
    // Empty slots get an entry too, but it has no gauge. rise and showEnd test the gauge for that
    // reason.
    Member& member = m_members.emplace_back();
    member.row = engine::Node::create();
    member.row->setPosition(place);
    m_crew->addChild(member.row);
    addPicture(*member.row, PROFICIENCY_DECK_CHARA_FRAME_BG_TEX.getFilename(), {}, 0);
    const DeckCharacter& character = quest().deck().getCharacterData(slot);
    if (!character) {
        addPicture(*member.row, PROFICIENCY_CREW_WANTED_FRAME_BG_TEX.getFilename(), {}, 0);
        addPicture(*member.row, PROFICIENCY_NOT_SETTING_CHARA_FRAME_TEX.getFilename(), {}, 0);
        return;
    }
    addFigure(member.row, character->characterId);
    member.most = character->getMaxProficiency();
    Sprite* const frame =
        addPicture(*member.row,
                   member.most < 1 ? PROFICIENCY_NOT_SETTING_CHARA_FRAME_TEX.getFilename()
                                   : PROFICIENCY_ON_SETTING_CHARA_FRAME_TEX.getFilename(),
                   {}, 0);
    // A character who can't have proficiency gets a dark shade over the frame and, like an empty
    // slot, no gauge.
    if (member.most < 1) {
        const engine::Size size = frame->getContentSize();
        engine::ColorLayer* const shade = engine::ColorLayer::create({0, 0, 0, 128}, size);
        shade->setPosition({-size.width / 2, 2 - size.height / 2});
        member.row->addChild(shade);
        return;
    }
    // Both ends are kept within what the character can have. With 130 now, 80 before and a maximum
    // of 100, the gauge goes from 80 to 100.
    member.last = std::min(character->proficiency, member.most);
    member.shown =
        std::clamp(quest().getDeckProficiencyByCharacterId(character->characterId), 0, member.last);
    // A way of 130 points gives pieces of 130 / 60 + 1 = 3, so it takes 44 calls, the last one cut
    // short.
    member.gain = (member.last - member.shown) / kFrames + 1;
    // The steps and the gauge have to be there before show, which reads the one and draws on the
    // other.
    member.steps = getProficiencySteps(*character);
    addGauge(member);
    show(member);
    if (member.shown == member.most) {
        hideRest(member);
    }
}

void ProficiencyResultScene::addGauge(Member& member) {
    constexpr Point kGauge{-73, -19.6f};
    member.gauge =
        addPicture(*member.row, PROFICIENCY_DECK_LIST_GAUGE_TEX.getFilename(), kGauge, 0);
    // The anchor lies in the lower left corner, so a narrower texture rectangle shortens the gauge
    // from the right.
    member.gauge->setAnchorPoint({0, 0});
    member.restWord = addPicture(*member.row, PROFICIENCY_REST_PARAM_WORD_TEX.getFilename(),
                                 PROFICIENCY_REST_PARAM_WORD_TEX.getPoint(), 0);
    member.rest = RZLabelAtlas::create("0", RZLabelAtlas::FONT_TYPE_NUMBER_16);
    member.rest->setAnchorPoint({1, 0});
    member.rest->setPosition(mirrored(PROFICIENCY_STRING_CHARA_REST_POINT));
    member.row->addChild(member.rest);
}

// The way from one limit break to the next; full after the last.
void ProficiencyResultScene::show(const Member& member) {
    // With steps at 100 and 300 and 150 shown, the gauge is at (150 - 100) / (300 - 100), a
    // quarter, and 150 remain. At exactly 100 it starts empty towards 300. The divisor is above
    // zero, because the next step needs more than is shown and the one before doesn't. Without any
    // steps the gauge counts as full.
    const auto next = findNext(member);
    const bool isFull = next == member.steps.end();
    const int before = next == member.steps.begin() ? 0 : std::prev(next)->needed;
    fill(member, isFull ? 1
                        : static_cast<float>(member.shown - before) /
                              static_cast<float>(next->needed - before));
    member.rest->setString(std::to_string(isFull ? 0 : next->needed - member.shown));
}

void ProficiencyResultScene::fill(const Member& member, float share) {
    const engine::Size size = PROFICIENCY_DECK_LIST_GAUGE_TEX.getRect().size();
    member.gauge->setTextureRect({0, 0, size.width * share, size.height});
}

std::vector<ProficiencyStep>::const_iterator ProficiencyResultScene::findNext(
    const Member& member) {
    // Finds the first step that needs more than is shown; a step just reached is already behind.
    // The steps have to be sorted by what they need.
    return std::ranges::upper_bound(member.steps, member.shown, {}, &ProficiencyStep::needed);
}

// A limit break has come into reach.
void ProficiencyResultScene::celebrate(Member& member) {
    // While this is set, rise leaves the member alone and doesn't end. The gauge is held full for
    // the film, although show has already drawn the way to the following step; afterwards show
    // draws that again.
    member.isCelebrating = true;
    fill(member, 1);
    playToEnd(play(member.row, PROFICIENCY_GAUGE_MAX_SSD, mirrored(PROFICIENCY_GAUGE_MAX_SSD), 1),
              [&member](engine::Node*) {
                  member.isCelebrating = false;
                  show(member);
              });
    play(member.row, PROFICIENCY_LIMIT_BREAK_POSSIBLE_SSD,
         PROFICIENCY_LIMIT_BREAK_POSSIBLE_SSD.getPoint(), 1);
}

void ProficiencyResultScene::hideRest(const Member& member) {
    member.restWord->setVisible(false);
    member.rest->setVisible(false);
}

// Who has all that he can have keeps shining.
void ProficiencyResultScene::showEnd(Member& member) {
    // hasEnded is set last, only when the member has a gauge and is full. An early call thus
    // doesn't use up the one start of the looping films.
    if (!member.gauge || member.shown < member.most || std::exchange(member.hasEnded, true)) {
        return;
    }
    hideRest(member);
    play(member.row, PROFICIENCY_MAX_POINT_SSD, mirrored(PROFICIENCY_MAX_POINT_SSD), 0);
    play(member.row, PROFICIENCY_COMP_GAUGE_FLASH_SSD, mirrored(PROFICIENCY_COMP_GAUGE_FLASH_SSD),
         0);
}

bool ProficiencyResultScene::rise() {
    bool isOver = true;
    for (Member& member : m_members) {
        // A running celebration keeps the step open, even if nobody rises any more.
        isOver = isOver && !member.isCelebrating;
        // Looked up before the value grows, so that the step passed in this call can be recognised
        // below.
        const auto next = findNext(member);
        const bool isNextThere = next != member.steps.end();
        // Towards a limit break that hasn't begun nobody rises.
        if (member.gauge && !member.isCelebrating && member.shown < member.last &&
            (!isNextThere || next->hasBegun)) {
            // With a step at 100, 98 shown and a gain of 3, the value becomes 101, and since 100
            // is now reached the celebration starts.
            member.shown = std::min(member.shown + member.gain, member.last);
            show(member);
            if (isNextThere && next->needed <= member.shown) {
                celebrate(member);
            }
            // Whoever moved in this call keeps the step going, so the end is noticed one call
            // later. A member held back by a limit break that hasn't begun doesn't delay it.
            isOver = false;
        }
    }
    return isOver;
}
