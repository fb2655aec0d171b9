#include "scenes/arenafight/CharacterChip.h"

#include <algorithm>
#include <array>
#include <utility>

#include "arenafight/rules/Skills.h"
#include "arenafight/rules/Triggers.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/RaiseLook.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"

namespace arenafight {
namespace {

constexpr int kDepth = 200;
constexpr int kEnemies = 320;  // over their panel
constexpr float kReserve = 0.9f;

struct Seat {
    engine::Point place;
    float scale = 1;
};

Seat seatOf(Team team, bool isOnField, size_t index, GameMode game) {
    constexpr std::array<float, 5> kArc{0, 10, 15, 10, 0};
    const auto i = static_cast<float>(index);
    if (team == Team::Own) {
        return isOnField ? Seat{{34 + 63 * i, 150 + kArc[index]}}
                         : Seat{{98.5f + 61 * i, 56.5f}, kReserve};
    }
    if (game == GameMode::ArenaEvent) {
        constexpr float kBoss = 1.2f;
        return !isOnField   ? Seat{{340, 296}, kReserve}
               : index == 0 ? Seat{{48, 350}, kBoss}
                            : Seat{{64 + 70 * i, 347}};
    }
    return isOnField ? Seat{{34 + 63 * i, 395}} : Seat{{100 + 60 * i, 296}, kReserve};
}

constexpr State avoidanceOf(int kind) {
    return static_cast<State>(static_cast<int>(State::Avoiding) + kind -
                              SkillKinds::FirstAvoidance);
}

// In the order in which they stand, and take turns where there are many.
struct StateLook {
    State state;
    const char* icon;
    bool hasFilm = false;  // of its beginning
};
constexpr StateLook kStates[]{{State::Paralysed, "paralysis", true},
                              {State::Poisoned, "continue_damage", true},
                              {State::Taunting, "taunt", true},
                              {State::Countering, "counter"},
                              {State::Healing, "continue_heal"},
                              {State::Confused, "confusion"},
                              {State::Shield, "barrier"},
                              {State::Out, "exit"},
                              {State::Unhealable, "cure_waste"},
                              {avoidanceOf(55), "avoid_ratio_damage"},
                              {avoidanceOf(56), "avoid_fixed_damage"},
                              {avoidanceOf(57), "avoid_penetration_damage"},
                              {avoidanceOf(58), "avoid_action_cancel"},
                              {avoidanceOf(59), "avoid_special_cancel"},
                              {avoidanceOf(60), "avoid_paralysis"},
                              {avoidanceOf(61), "avoid_half_status"},
                              {avoidanceOf(62), "avoid_exit"},
                              {avoidanceOf(63), "avoid_continue_damage"},
                              {avoidanceOf(64), "avoid_confusion"},
                              {avoidanceOf(65), "avoid_cure_waste"},
                              {avoidanceOf(66), "avoid_delay_ct"},
                              {avoidanceOf(67), "avoid_debuff"}};
constexpr StateLook kBinds[]{{State::Bound, "action_cancel_in"},
                             {State::SkillBound, "special_cancel_in"}};
constexpr const char* kUnbinds[]{"action_cancel_out", "special_cancel_out"};

// The raises, as pages show them.
constexpr std::array<std::array<int, 5>, 2> kPages{{{3, 1, 2, 4, 5}, {6, 7, 9, 10, 12}}};
// Halved values stand on the first.
struct HalvedLook {
    State state;
    const char* word;
};
constexpr HalvedLook kHalved[]{{State::HalvedHealth, "strength"},
                               {State::HalvedAttack, "attack"},
                               {State::HalvedRestoration, "cure"},
                               {State::HalvedArmour, "diffence"},
                               {State::HalvedSpeed, "speed"}};

engine::Point raisePlace(size_t index) {
    constexpr float kStep = 10;
    return {-20 + kStep * static_cast<float>(index), -20};
}

std::string stateFile(const char* name, bool isIcon) {
    return std::string("zurovez_eraro_BattleController_") + name + (isIcon ? "_icon.ssd" : ".ssd");
}

}  // namespace

void addChips(FightView& view) {
    for (const Team team : kTeams) {
        for (const bool isOnField : {true, false}) {
            const size_t count =
                isOnField ? view.fight().field[team].size() : view.fight().reserves[team].size();
            for (size_t i = 0; i < count; ++i) {
                view.add<CharacterChip>(team, isOnField, i);
            }
        }
    }
}

CharacterChip::CharacterChip(FightView& view, Team team, bool isOnField, size_t index)
    : FightElement(view), m_team(team), m_isOnField(isOnField), m_index(index) {
    placeOnPanel(engine::Node::create(), team == Team::Own ? kDepth : kEnemies);
    const Seat seat = seatOf(team, isOnField, index, view.fight().mode.game);
    m_node->setPosition(seat.place);
    m_node->setScale(seat.scale);
    show(id());
}

FighterId CharacterChip::id() const {
    const FighterList& list =
        m_isOnField ? m_view.fight().field[m_team] : m_view.fight().reserves[m_team];
    return m_index < list.size() ? list[m_index] : NOBODY;
}

bool CharacterChip::contains(const engine::Point& point) const {
    const engine::Point away = m_node->convertToNodeSpace(point);
    constexpr float kHalf = 28;
    return m_node->isVisible() && std::abs(away.x) < kHalf && std::abs(away.y) < 1.6f * kHalf;
}

// Somebody else may take the place.
void CharacterChip::show(FighterId id) {
    removePart(m_content);
    m_id = id;
    m_states = m_raises = m_end = nullptr;
    m_full = nullptr;
    m_shownStates.clear();
    m_shownRaises.clear();
    m_watched.clear();
    m_flashes.clear();
    m_content = engine::Node::create();
    m_node->addChild(m_content);
    if (id == NOBODY) {
        addPicture(*m_content, "pbattle_thumbnail_battle_chara_blank.png", {0, 18}, 0);
        return;
    }
    const Fighter& fighter = m_view.fight()[id];
    engine::Node* const face = createFace("pbattle_thumbnail_battle_chara_alpha.png",
                                          fighter.description->characterId, 1, 10);
    face->setPosition({0, 18});
    m_content->addChild(face, 0);
    engine::Sprite* const frame = addPicture(*m_content,
                                             fighter.isBoss ? "pbattle_thumbnail_battle_ar_boss.png"
                                                            : "pbattle_thumbnail_battle_chara.png",
                                             {}, 1);
    m_width = frame->getContentSize().width;
    const char* const health = m_team == Team::Own ? "pbattle_thumbnail_battle_charaHP_self.png"
                                                   : "pbattle_thumbnail_battle_charaHP_enemy.png";
    m_trail = addBar(health, -31, 2);
    m_trail->setOpacity(127);
    m_bar = addBar(health, -31, 3);
    m_gauge = addBar("pbattle_thumbnail_battle_charaSP.png", -38, 3);
    m_boundGauge = addBar("pbattle_thumbnail_battle_charaSP_cancel.png", -38, 3);
    m_super = nullptr;
    if (fighter.description->superSkill) {
        addSuperGauge();
    }
    if (fighter.description->style > 0) {
        addPicture(*m_content, formatText("common_style_icon_%02d.png", fighter.description->style),
                   {22.5f, -42.5f}, 4)
            ->setScale(0.5f);
    }
    m_full = addAnimation(*m_content, "zurovez_eraro_special_attack_gage_loop.ssd", 0, {}, 4);
    m_health = fighter.health;
    m_trailing = static_cast<float>(fighter.health);
    m_states = engine::Node::create();
    m_raises = engine::Node::create();
    m_content->addChild(m_states, 5);
    m_content->addChild(m_raises, 5);
}

engine::Sprite* CharacterChip::addBar(const char* file, float height, int order) {
    constexpr float kMargin = 15;
    engine::Sprite* const bar =
        addPicture(*m_content, file, {-m_width / 2 + kMargin, height}, order);
    bar->setAnchorPoint({0, 0.5f});
    return bar;
}

void CharacterChip::addSuperGauge() {
    const float left = -m_width / 2 + 5;
    constexpr engine::Point kFoot{0.5f, 0};
    addPicture(*m_content, "pbatte_superskill_gauge_base.png", {left, -48}, 2)
        ->setAnchorPoint(kFoot);
    m_super = addPicture(*m_content, "pbatte_superskill_gauge.png", {left, -40}, 3);
    m_super->setAnchorPoint(kFoot);
    m_superReady =
        addAnimation(*m_content, "zurovez_eraro_superskill_gauge_IDLE.ssd", 0, {left, -32}, 4);
}

// He may have used it up, or his team has.
void CharacterChip::followSuperSkill(const Fighter& fighter) {
    constexpr uint8_t kUsedUp = 128;
    const FightState& fight = m_view.fight();
    const bool isLeft =
        fighter.stands() && fighter.superUses > 0 && fight.superLeft[fighter.team] > 0;
    m_super->setScaleY(static_cast<float>(superReadiness(fight, fighter)));
    m_super->setOpacity(isLeft ? 255 : kUsedUp);
    if (m_superReady) {
        m_superReady->setVisible(canUseSuperSkill(fight, fighter));
        m_superReady->next();
    }
}

void CharacterChip::fill(engine::Sprite* bar, float share) const {
    bar->setScaleX(std::clamp(share, 0.0f, 1.0f));
}

// What is lost stays in view for a moment.
void CharacterChip::followHealth(const Fighter& fighter) {
    constexpr int kPause = 20;
    constexpr float kSteps = 30;
    const auto most = static_cast<float>(std::max(1, fighter.greatestHealth));
    if (fighter.health != m_health) {
        m_pause = fighter.health < m_health ? kPause : 0;
        m_health = fighter.health;
    }
    const auto now = static_cast<float>(fighter.health);
    if (m_pause > 0) {
        --m_pause;
    } else {
        m_trailing = std::max(now, m_trailing - most / kSteps);
    }
    m_trailing = std::max(now, m_trailing);
    fill(m_bar, now / most);
    fill(m_trail, m_trailing / most);
}

void CharacterChip::showStates(const Fighter& fighter) {
    constexpr int kTurn = 80;
    constexpr size_t kPlaces = 4;
    constexpr engine::Point kSeats[]{{-20, 30}, {20, 30}, {-20, 8}, {20, 8}};
    std::array<std::vector<int>, kPlaces> atPlace;
    size_t count = 0;
    for (size_t i = 0; i < std::size(kStates); ++i) {
        if (fighter.has(kStates[i].state)) {
            atPlace[count++ % kPlaces].push_back(static_cast<int>(i));
        }
    }
    std::vector<int> shown;
    for (const auto& states : atPlace) {
        shown.push_back(states.empty() ? -1 : states[m_ticks / kTurn % states.size()]);
    }
    for (const StateLook& bind : kBinds) {
        shown.push_back(fighter.has(bind.state) ? 1 : 0);
    }
    // Seconds change the texts.
    for (size_t place = 0; place < kPlaces; ++place) {
        const int state = shown[place];
        const int ticks =
            state < 0 ? 0 : fighter.states.ticks[static_cast<size_t>(kStates[state].state)];
        shown.push_back((ticks + TICKS_PER_SECOND - 1) / TICKS_PER_SECOND);
    }
    if (shown == m_shownStates) {
        return;
    }
    m_shownStates = shown;
    m_states->removeAllChildren();
    const auto add = [this](const std::string& file, const engine::Point& place) {
        if (RZSSPlayer* const icon = addAnimation(*m_states, file, 1, place, 0)) {
            icon->setFrameNo(std::max(0, icon->getTotalFrame() - 1));
        }
    };
    for (size_t place = 0; place < kPlaces; ++place) {
        if (shown[place] < 0) {
            continue;
        }
        const StateLook& look = kStates[shown[place]];
        add(stateFile(look.icon, look.state < State::Avoiding), kSeats[place]);
        const int seconds = shown[kPlaces + std::size(kBinds) + place];
        RZLabelTTF* const label =
            RZLabelTTF::createNormalFont(std::to_string(seconds), FontCodes::FONT_PATTERN_7);
        label->setPosition(kSeats[place] + engine::Point{6, -6});
        m_states->addChild(label, 1);
    }
    for (size_t bind = 0; bind < std::size(kBinds); ++bind) {
        if (shown[kPlaces + bind] != 0) {
            add(stateFile(kBinds[bind].icon, false), {});
        }
    }
}

// Five at a time; a page without any gives way.
void CharacterChip::showRaises(const Fighter& fighter) {
    constexpr int kPage = 160;
    const auto isHalved = [&fighter](const HalvedLook& look) { return fighter.has(look.state); };
    std::vector<std::vector<int>> pages;
    for (const auto& page : kPages) {
        const bool isFirst = &page == &kPages.front();
        if (std::ranges::any_of(page, [&](int raise) { return fighter.raises[raise] != 0; }) ||
            (isFirst && std::ranges::any_of(kHalved, isHalved))) {
            pages.emplace_back(page.begin(), page.end());
        }
    }
    std::vector<int> shown;
    if (!pages.empty()) {
        for (const int raise : pages[m_ticks / kPage % pages.size()]) {
            shown.insert(shown.end(), {raise, raiseLevel(raise, fighter.raises[raise])});
        }
        const bool isFirst = shown.front() == kPages.front().front();
        for (const HalvedLook& look : kHalved) {
            shown.push_back(isFirst && isHalved(look));
        }
    }
    if (shown == m_shownRaises) {
        return;
    }
    m_shownRaises = shown;
    m_raises->removeAllChildren();
    for (size_t i = 0; i < std::size(kHalved) && !shown.empty(); ++i) {
        if (const int level = shown[2 * i + 1]; level != 0) {
            addRaise(*m_raises, shown[2 * i], level, raisePlace(i));
        }
        if (shown[2 * std::size(kHalved) + i] != 0) {
            addAnimation(*m_raises,
                         std::string("zurovez_eraro_controller_half_") + kHalved[i].word + ".ssd",
                         0, raisePlace(i), 2);
        }
    }
}

// ---- changes ----

void CharacterChip::watchChanges(const Fighter& fighter) {
    constexpr int kAim = 7;  // a worse one is the enemies' gain
    std::vector<int> now;
    for (const StateLook& state : kStates) {
        now.push_back(fighter.has(state.state));
    }
    for (const StateLook& bind : kBinds) {
        now.push_back(fighter.has(bind.state));
    }
    for (const auto& page : kPages) {
        for (const int raise : page) {
            now.push_back(fighter.raises[raise]);
        }
    }
    const std::vector<int> before = std::exchange(m_watched, now);
    if (before.empty() || before == now) {
        return;
    }
    size_t i = 0;
    for (const StateLook& state : kStates) {
        if (state.hasFilm && now[i] > before[i]) {
            flash(stateFile(state.icon, false), {});
        }
        ++i;
    }
    for (const char* const end : kUnbinds) {
        if (now[i] < before[i]) {
            flash(stateFile(end, false), {});
        }
        ++i;
    }
    for (const auto& page : kPages) {
        for (size_t place = 0; place < page.size(); ++place, ++i) {
            if (now[i] == before[i] || now[i] == 0) {
                continue;
            }
            const bool isReverse = page[place] == kAim;
            const bool isGain = (now[i] > before[i]) != isReverse;
            flash(std::string("zurovez_eraro_controller_") + (isGain ? "buff" : "debuff") +
                      (isReverse ? "_reverse.ssd" : ".ssd"),
                  raisePlace(place));
        }
    }
}

void CharacterChip::flash(const std::string& file, const engine::Point& place) {
    if (RZSSPlayer* const player = addAnimation(*m_content, file, 1, place, 7)) {
        m_flashes.push_back(player);
    }
}

void CharacterChip::playFlashes() {
    std::erase_if(m_flashes, [](RZSSPlayer* player) {
        player->next();
        const bool isOver = player->isEndOfAnimation();
        if (isOver) {
            player->removeFromParent();
        }
        return isOver;
    });
}

void CharacterChip::showEnd(const Fighter& fighter) {
    const bool isOver = fighter.hasFallen() || fighter.isOut();
    if (isOver == (m_end != nullptr)) {
        return;
    }
    removePart(m_end);
    if (isOver) {
        m_end = engine::Node::create();
        m_content->addChild(m_end, 6);
        if (RZSSPlayer* const mark =
                addAnimation(*m_end,
                             fighter.hasFallen() ? "zurovez_eraro_UI_controller_knock_out.ssd"
                                                 : "zurovez_eraro_UI_controller_exit.ssd",
                             1, {}, 0)) {
            mark->setFrameNo(std::max(0, mark->getTotalFrame() - 1));
        }
    }
}

void CharacterChip::move() {
    ++m_ticks;
    m_node->setVisible(m_team == Team::Own || m_view.areEnemiesShown());
    if (id() != m_id) {
        show(id());
    }
    if (m_id == NOBODY) {
        return;
    }
    const Fighter& fighter = m_view.fight()[m_id];
    followHealth(fighter);
    const float share = !fighter.activeSkill()    ? 0
                        : fighter.gaugeSize() < 1 ? 1
                                                  : static_cast<float>(fighter.gauge) /
                                                        static_cast<float>(fighter.gaugeSize());
    const bool isBound = fighter.has(State::SkillBound);
    fill(m_gauge, isBound ? 0 : share);
    fill(m_boundGauge, isBound ? share : 0);
    if (m_super) {
        followSuperSkill(fighter);
    }
    if (m_full) {
        m_full->setVisible(fighter.isGaugeFull() && fighter.stands());
        m_full->next();
    }
    showStates(fighter);
    showRaises(fighter);
    showEnd(fighter);
    watchChanges(fighter);
    playFlashes();
}

}  // namespace arenafight
