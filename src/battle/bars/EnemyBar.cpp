#include "battle/bars/EnemyBar.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/Auras.h"
#include "battle/effects/DamageNumber.h"
#include "battle/effects/HealNumber.h"
#include "battle/effects/StateEffects.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/RaidBoss.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/StateHelp.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr uint8_t kTrailOpacity = 128;
constexpr int kFadeStep = 8;
// Where a finger on the barrier's sign is noticed: size, and lower left corner from its middle.
constexpr engine::Size kTouched{44, 39};
constexpr engine::Point kTouchedFromMiddle{-17, -17};
constexpr float kGreatestWidth = 100;
constexpr int kTicksHidden = 5;
// For each digit of the number of turns behind the bar.
constexpr float kRoomAtEdge = 11;
constexpr int kTwoDigits = 10;

// The bar's pictures are thin slices, to be drawn out to its width.
void stretch(engine::Node& slice, float width) {
    slice.setScaleX(width / std::max(1.0f, slice.getContentSize().width));
}

// An attribute that nobody knows looks like the first.
std::string numberOf(Attribute attribute) {
    return std::to_string(std::clamp(static_cast<int>(attribute), 1, 5));
}

engine::ProgressTimer* createBar(const std::string& picture, Attribute attribute, float width,
                                 uint8_t opacity) {
    auto* bar = createGaugeBar(picture + "-" + numberOf(attribute) + ".png");
    bar->setOpacity(opacity);
    stretch(*bar, width);
    return bar;
}

float widthOf(const Battle& battle, const Actor& enemy) {
    if (isGreatestBoss(battle, enemy)) {
        return kGreatestWidth;
    }
    switch (enemy.parameter.staminaGaugeWidth) {
    case 0: return 15;
    case 2: return 60;
    default: return 28;
    }
}

float heightOver(const engine::Point& stand, const Actor& enemy) {
    return stand.y + enemy.transform.scale * static_cast<float>(enemy.parameter.unitHeight());
}

}  // namespace

void EnemyBar::arrange(const BattleRun& run, bool arePartners) {
    constexpr float kHighest = 0.92f;
    constexpr float kStep = 14;
    std::vector<EnemyBar*> bars;
    for (EnemyBar* const bar : run.elements->all<EnemyBar>()) {
        const Actor& enemy = *bar->m_enemy;
        if (enemy.isPartners == arePartners) {
            bar->m_height = heightOver(homeOf(enemy), enemy);
            if (enemy.isStanding()) {
                bars.push_back(bar);
            }
        }
    }
    std::ranges::stable_sort(bars, std::greater(), &EnemyBar::m_height);
    float most = kHighest * UtilityForKorvel::getWinSize().height;
    for (EnemyBar* const bar : bars) {
        bar->m_height = std::min(bar->m_height, most);
        most = bar->m_height - kStep;
    }
}

EnemyBar* EnemyBar::of(const BattleRun& run, const Actor& enemy) {
    const auto bars = run.elements->all<EnemyBar>();
    const auto found =
        std::ranges::find(bars, &enemy, [](EnemyBar* bar) { return bar->m_enemy.get(); });
    return found == bars.end() ? nullptr : *found;
}

engine::Point EnemyBar::endOf(const BattleRun& run, const Actor& enemy) {
    if (const EnemyBar* const bar = of(run, enemy)) {
        return bar->middle() + engine::Point{bar->m_width / 2, 0};
    }
    const engine::Point home = homeOf(enemy);
    return {home.x, heightOver(home, enemy)};
}

// At the edge of the screen an enemy's bar lies a little further in. If the enemy is pulled away,
// the bar goes along.
engine::Point EnemyBar::middle() const {
    const float most = UtilityForKorvel::getWinSize().width - m_width / 2 - m_room;
    const bool isPulled = m_enemy->status.pulled;
    const engine::Point stand = isPulled ? standOf(*m_enemy) : homeOf(*m_enemy);
    return {std::min(stand.x, most), isPulled ? heightOver(stand, *m_enemy) : m_height};
}

EnemyBar::EnemyBar(BattleRun& run, engine::Ref<Actor> enemy)
    : BaseScreenElement(run),
      m_enemy(std::move(enemy)),
      m_picture(isGreatestBoss(*run.battle, *m_enemy) ? "hpgauge_large" : "hpgauge"),
      m_width(widthOf(*run.battle, *m_enemy)),
      m_room(m_enemy->enemyAI.attackTurns >= kTwoDigits ? 2 * kRoomAtEdge : kRoomAtEdge),
      m_bar(createBar(m_picture, m_enemy->attributeInForce(), m_width, 255)),
      m_trail(createBar(m_picture, m_enemy->attributeInForce(), m_width, kTrailOpacity)),
      // The trail shrinks by the same length in each tick, however long the bar is.
      m_gauge(m_bar.get(), m_trail.get(), {.fall = 1 / (2 * m_width)}),
      m_base(UtilityForLayout::safeCreateForCCSprite(m_picture + "-base.png")),
      m_head(engine::Sprite::create()),
      m_attribute(Attribute::None) {
    auto* node = engine::Node::create();
    stretch(*m_base, m_width);
    node->addChild(m_base);
    m_rightEnd = addPicture(*node, m_picture + "-base_right.png", {m_width / 2 - 1, 0}, 0);
    m_rightEnd->setAnchorPoint({0, 0.5f});
    m_gauge.addTo(*node);
    if (const auto& bands = m_enemy->parameter.staminaTrademarks; !bands.empty()) {
        m_bands.emplace(*node, bands, m_width, m_picture + "-");
    }
    m_head->setAnchorPoint({1, 0.5f});
    m_head->setPosition({-m_width / 2, 0});
    node->addChild(m_head, 40);
    place(node, FieldDepth::EnemyBar);
    showAttribute();
    m_gauge.startAt(healthShare());
    run.events->addListener<CommitDamage>(this);
    run.events->addListener<BarrierDamage>(this);
    run.events->addListener<Healing>(this);
}

EnemyBar::~EnemyBar() = default;

bool EnemyBar::isShown() const {
    const ActionState state = m_enemy->status.actionState;
    return m_enemy->motion != Motion::None && m_enemy->motion != Motion::Entrance &&
           (state == ActionState::Idle || state == ActionState::Dying ||
            state == ActionState::Dead);
}

void EnemyBar::showAttribute() {
    const Attribute attribute = m_enemy->attributeInForce();
    const Attribute before = std::exchange(m_attribute, attribute);
    const bool isChanged = m_enemy->parameter.changedAttribute != Attribute::None;
    const bool wasChanged = std::exchange(m_isChanged, isChanged);
    if (before == attribute) {
        return;
    }
    removePart(m_exceedMark);
    if (before != Attribute::None && m_bands && !isChanged && !wasChanged) {
        m_run.elements
            ->add<Effect>(std::string("lite_change_effect_") + colourOf(attribute) + ".ssd",
                          standOf(*m_enemy), FieldDepth::Hit)
            ->setScale(auraScaleOf(*m_enemy));
    } else if (before != Attribute::None) {
        // A skill or a state has given it another one: the whole bar is painted anew.
        m_ticksHidden = kTicksHidden;
        showNewAttribute(m_run, *m_enemy, standOf(*m_enemy));
    }
    for (engine::ProgressTimer* bar : {m_bar.get(), m_trail.get()}) {
        bar->setSprite(UtilityForLayout::safeCreateForCCSprite(m_picture + "-" +
                                                               numberOf(attribute) + ".png"));
        stretch(*bar, m_width);
    }
    m_trail->setOpacity(kTrailOpacity);
    if (const auto* head =
            engine::Sprite::create(m_picture + "-head" + numberOf(attribute) + ".png")) {
        m_head->setTexture(head->getTexture());
        m_head->setTextureRect(head->getTextureRect());
    }
}

engine::Point EnemyBar::placeOfBarrier() const {
    return {-m_width / 2 - m_head->getContentSize().width / 2, 0};
}

engine::Point EnemyBar::gaugeOfBarrier() const {
    return {1, m_head->getContentSize().height / 2 + 1};
}

void EnemyBar::showBarrier() {
    const Barrier& barrier = m_enemy->abnormalState.barrier;
    const bool exists = barrier.turns > 0 && m_enemy->isAlive();
    const engine::Point place = placeOfBarrier();
    // A new attribute gives the barrier other colours, and one of another kind may follow it.
    const BarrierTraits traits{barrier.kind, barrier.tapTiming,
                               barrier.slots.empty() ? 0 : barrier.slots[0], m_attribute};
    if (exists && std::exchange(m_barrierTraits, traits) != traits && m_barrier &&
        !m_barrier->changeTo(lookOfBarrier(*m_enemy))) {
        removeBarrier();
    }
    if (exists && !m_barrier) {
        ShieldSign::Look look = lookOfBarrier(*m_enemy);
        look.gaugePlace = gaugeOfBarrier();
        look.isBroken = barrier.count <= 0;
        m_barrier.emplace(*m_node, place, look);
        m_turnsOfBarrier = barrier.turns;
        m_strengthOfBarrier = barrier.count;
        auto* touched = engine::Node::create();
        touched->setContentSize(kTouched);
        touched->setPosition(place + kTouchedFromMiddle);
        m_node->addChild(touched);
        m_barrierHelp.emplace(m_run, *touched, [this] {
            AbnormalState state;
            state.abnormalState = StateKind::ComboBarrier;
            return m_run.elements->add<StateHelp>(state, m_run.battle->fieldOf(*m_enemy).status,
                                                  Team::Enemies, m_enemy.get());
        });
        const auto add = [&](auto* number, const engine::Point& offset) {
            if (number) {
                number->setAnchorPoint({0.5f, 0.5f});
                number->setPosition(place + offset);
                m_node->addChild(number, 61);
            }
            return number;
        };
        m_barrierTurns = add(RZLabelAtlas::create("", RZLabelAtlas::FONT_TYPE_NUMBER_16), {0, -10});
        if (barrier.kind != Barrier::Kind::Durability) {
            m_barrierCount = add(
                engine::AtlasLabel::create("", "font_combo_count_number.png", 7, 7, '0'), {8, 8});
        }
    }
    if (!m_barrier) {
        return;
    }
    showBarrierLoss(place);
    m_barrierHelp->tick();
    const auto write = [exists](engine::AtlasLabel* label, int64_t number) {
        if (label) {
            label->setVisible(exists);
            label->setString(std::to_string(std::max<int64_t>(0, number)));
        }
    };
    write(m_barrierTurns.get(), barrier.turns);
    write(m_barrierCount.get(), barrier.count);
    if (std::exchange(m_strengthOfBarrier, barrier.count) != barrier.count) {
        m_blowToBarrier.start();
    }
    if (m_barrierCount) {
        m_barrierCount->setScale(m_blowToBarrier.next());
    }
    if (!m_barrier->tick(exists, barrier.count, barrier.startCount)) {
        removeBarrier();
    }
}

void EnemyBar::removeBarrier() {
    m_barrier.reset();
    m_barrierHelp.reset();
    removePart(m_barrierTurns);
    removePart(m_barrierCount);
}

void EnemyBar::showBarrierLoss(const engine::Point& place) {
    const Barrier& barrier = m_enemy->abnormalState.barrier;
    const int turns = barrier.turns;
    const bool isLess = turns < std::exchange(m_turnsOfBarrier, turns);
    if (!isLess || !m_enemy->isAlive()) {
        return;
    }
    if (m_run.logic->mainState() != DirectorState::PlayerTurn) {
        // The barrier's turns have run down, no blow has broken it. After a paid revival a broken
        // one stays as it is.
        if (barrier.isUp()) {
            m_barrier->restore();
        }
    } else if (turns <= 0) {
        m_barrier->burst();
    } else {
        m_run.elements->add<Effect>("quest_effect_enemy_barrier_destruction_weakening.ssd",
                                    m_node->getPosition() + place, FieldDepth::EnemyBar);
    }
}

float EnemyBar::healthShare() const {
    const auto& parameter = m_enemy->parameter;
    return static_cast<float>(parameter.health) /
           static_cast<float>(std::max<int64_t>(1, parameter.maxHealth));
}

void EnemyBar::showHealth() {
    m_gauge.moveTo(healthShare());
    m_gauge.tick();
    if (m_bands && m_enemy->parameter.staminaTrademarks.empty()) {
        // A skill has taken the attributes that go by health.
        m_bands->setVisible(false);
        m_bands.reset();
    }
    // A changed attribute replaces those that go by health.
    const bool hasBands = m_bands && m_enemy->parameter.changedAttribute == Attribute::None;
    for (engine::ProgressTimer* const bar : {m_bar.get(), m_trail.get()}) {
        bar->setVisible(!hasBands);
    }
    if (m_bands) {
        m_bands->setVisible(hasBands);
        m_bands->show(m_gauge.shown(), m_gauge.trailing());
    }
}

void EnemyBar::showSigns() {
    const auto type = static_cast<int>(m_enemy->parameter.weakCharacterType);
    constexpr int kTypesWithPicture = 8;
    const float head = m_head->getContentSize().width;
    if (!m_weakType && type >= 1 && type <= kTypesWithPicture) {
        m_weakType = addAnimation(
            *m_node, "state_icon_273_skill.ssd", 1, {}, 41,
            {{"state_icon_273_dummy_1.png", formatText("quest_effect_attribute_%02d.png", type)}});
    }
    if (m_weakType) {
        // The mark makes room for the barrier.
        const bool isDurable = m_enemy->abnormalState.barrier.kind == Barrier::Kind::Durability;
        const float x = !m_barrier ? 14 : isDurable ? 44 : 35;
        m_weakType->setPosition({x - m_width / 2 - head / 2, 23});
        m_weakType->next();
    }
    const bool isExceeded = isExceeding(m_run.battle->fieldOf(*m_enemy), *m_enemy);
    if (isExceeded && !m_exceedMark) {
        m_exceedMark = addAnimation(
            *m_node,
            std::string("attribute_supernaturalization_enemy_") + colourOf(m_attribute) + ".ssd", 0,
            {-m_width / 2 - 6, 0}, 42);
    } else if (!isExceeded) {
        removePart(m_exceedMark);
    }
    if (m_exceedMark) {
        m_exceedMark->next();
    }
}

std::vector<engine::Tintable*> EnemyBar::parts() const {
    std::vector<engine::Tintable*> parts{m_bar.get(), m_base.get(), m_head.get(), m_rightEnd.get()};
    for (RZSSPlayer* const sign : {m_exceedMark, m_weakType}) {
        if (sign) {
            parts.push_back(sign);
        }
    }
    return parts;
}

void EnemyBar::fade() {
    m_opacity = std::max(0, (m_opacity == 255 ? m_opacity / 2 : m_opacity) - kFadeStep);
    for (engine::Tintable* part : parts()) {
        part->setOpacity(static_cast<uint8_t>(m_opacity));
    }
    m_trail->setOpacity(static_cast<uint8_t>(m_opacity / 2));
    if (m_bands) {
        m_bands->setOpacity(m_opacity);
    }
    if (m_opacity == 0) {
        end();
    }
}

void EnemyBar::tick() {
    showHealth();
    showAttribute();
    showBarrier();
    showSigns();
    if (m_enemy->isDead()) {
        fade();
    }
    setVisible(isShown() && m_ticksHidden == 0);
    m_ticksHidden = std::max(0, m_ticksHidden - 1);
    m_node->setPosition(middle());
}

bool EnemyBar::message(const Message& message) {
    if (m_barrierHelp) {
        m_barrierHelp->message(message);
    }
    return false;
}

void EnemyBar::hear(const CommitDamage& event) {
    if (event.showsNumber && event.target == m_enemy) {
        // Only the hits of an attack and of a barrage are seen to add up.
        Blow shown = event;
        shown.isCommitted |= event.kind != DamageKind::Attack && !event.isBarrage;
        showDamage(m_run, shown);
    }
}

void EnemyBar::hear(const Healing& event) {
    if (event.target == m_enemy) {
        m_run.elements->add<HealNumber>(event.amount, m_node->getPosition());
        m_gauge.startAt(healthShare());
    }
}

void EnemyBar::hear(const BarrierDamage& event) {
    if (event.bearer == m_enemy && event.amount > 0 &&
        m_enemy->abnormalState.barrier.kind == Barrier::Kind::Durability) {
        showAbsorbed(m_run, event, m_node->getPosition() + placeOfBarrier() + gaugeOfBarrier());
    }
}

}  // namespace Quest
