/*
 * Builds what is seen of a fight as a tree of nodes and advances it by one step per tick. The
 * field hangs below the camera's node, while the panel hangs beside it and is drawn before it. The
 * constructor lays out scenery, panel, figures and displays; figures for later arrivals come
 * through addFigures(). A tick plays the scenery, moves the elements, drops the ended ones and
 * then lets camera, shakes and queues follow. While a skill is shown, m_skillUser and the fighters
 * handed in decide who is lifted and who is dimmed.
 */
#include "scenes/arenafight/FightView.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Layer.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/ActionOrder.h"
#include "scenes/arenafight/CaptainGauge.h"
#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/EffectPlates.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightPanel.h"
#include "scenes/arenafight/Figure.h"
#include "scenes/arenafight/HealthBar.h"
#include "scenes/arenafight/LastingMarks.h"
#include "scenes/arenafight/PassiveSign.h"
#include "scenes/arenafight/TeamRaises.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace arenafight {
namespace {

constexpr engine::Point kFieldOrigin{0, 180};
// Depths below m_node: the field has 0, the stage's screen effect 2994 and the panel 2995, so the
// effect covers the field but not the panel.
constexpr int kBeforeField = 2994;

const char* panelPicture(GameMode mode) {
    return mode == GameMode::GrandParty   ? "pbattle_battle_bg_base_gp.png"
           : mode == GameMode::ArenaEvent ? "pbattle_battle_bg_base_ar.png"
                                          : "pbattle_battle_bg_base.png";
}

}  // namespace

FightView::FightView(const FightState& fight)
    : m_fight(fight),
      m_node(engine::Node::create()),
      m_camera(engine::Node::create()),
      m_scroll(engine::Node::create()),
      m_panel(engine::Node::create()),
      m_enemies(engine::Layer::create()),
      m_near(engine::Node::create()),
      m_far(engine::Node::create()),
      m_view(*m_camera, *m_scroll) {
    // Only this node carries the fixed origin, so that whatever moves the camera or the scrolled
    // content needn't reckon with it.
    engine::Node* const base = engine::Node::create();
    base->setPosition(kFieldOrigin);
    base->addChild(m_camera);
    m_camera->addChild(m_scroll);
    m_node->addChild(base, 0);
    m_node->addChild(m_panel, kBeforeField + 1);
    addScenery();
    addPanel();
    addFigures();
    addDisplays();
}

// Defaulted here because the header only declares RZSSPlayer. Members go in reverse order, so the
// elements, declared last, are destroyed while the nodes and the camera still exist.
FightView::~FightView() = default;

RZSSPlayer* FightView::addScene(engine::Node& parent, const std::string& file,
                                const engine::Point& place, int depth) {
    constexpr int kForEver = 0;
    RZSSPlayer* const player = addAnimation(parent, file, kForEver, place, depth);
    // Without an animation nothing is kept, so tick() can call every player in m_scenery without a
    // test.
    if (player) {
        m_scenery.emplace_back(player);
    }
    return player;
}

void FightView::addScenery() {
    const StageDescription& stage = m_fight.stage();
    // The distance lies behind what is near, whose upper part is open.
    m_scroll->addChild(m_near, -2);
    m_scroll->addChild(m_far, -1);
    // Near and distant scenery have nodes of their own, which moveScenery() shifts by different
    // amounts.
    addScene(*m_near, stage.background, {100, -50}, 0);
    addScene(*m_far, stage.distantView, {50, -10}, 0);
    addScene(*m_scroll, stage.foreground, {0, -70}, 0);
    // Hung on the outermost node, so it stays put when the camera moves.
    addScene(*m_node, stage.screenEffect, {}, kBeforeField);
    addBorders();
}

// Beyond the ends of the decks.
void FightView::addBorders() {
    constexpr float kLeft = -72.5f;
    constexpr float kRight = 949.5f;
    constexpr float kBottom = -40;
    constexpr int kColumns = 3;
    for (int column = 0; column < kColumns; ++column) {
        for (const int row : {0, 1}) {
            for (const bool isLeft : {true, false}) {
                engine::Sprite* const sprite =
                    UtilityForLayout::safeCreateForCCSprite("pbattle_battle_flame.png");
                const engine::Size size = sprite->getContentSize();
                // Columns go outwards from the ends. With a picture 100 wide, the left ones lie at
                // -72.5, -172.5 and -272.5, the right ones at 949.5, 1049.5 and 1149.5.
                const float away = size.width * static_cast<float>(column);
                // The anchor is the inner edge on both sides: unmirrored, the picture reaches left
                // from its position, and mirrored about the same edge it reaches right.
                sprite->setAnchorPoint({1, 0.5f});
                sprite->setScaleX(isLeft ? 1 : -1);
                sprite->setPosition({isLeft ? kLeft - away : kRight + away,
                                     kBottom + size.height * static_cast<float>(row)});
                m_scroll->addChild(sprite, 0);
            }
        }
    }
}

void FightView::addPanel() {
    constexpr int kDepth = 100;
    const engine::Size screen = UtilityForKorvel::getWinSize();
    engine::Sprite* const base =
        addPicture(*m_panel, panelPicture(m_fight.mode.game), {screen.width / 2, 0}, kDepth);
    base->setAnchorPoint({0.5f, 0});
    if (m_fight.mode.game == GameMode::Ordinary) {
        constexpr float kAside = 115;
        engine::Sprite* const bench =
            addPicture(*m_panel, "pbattle_header_enemy_bench.png", {}, kDepth);
        // Placed only after it is created, since its own height decides how far below the upper
        // edge its middle lies.
        bench->setPosition(
            {screen.width / 2 + kAside, screen.height - bench->getContentSize().height / 2});
    }
}

void FightView::addDisplays() {
    constexpr int kDepth = 310;
    constexpr engine::Point kTop{160, 485};
    addPicture(*m_enemies,
               m_fight.mode.game == GameMode::ArenaEvent ? "pbattle_enemy_info_bg_base_ar.png"
                                                         : "pbattle_enemy_info_bg_base.png",
               kTop, 0)
        ->setAnchorPoint({0.5f, 1});
    m_panel->addChild(m_enemies, kDepth);
    // Hidden until showEnemies() is called with true.
    m_enemies->setVisible(false);
    addChips(*this);
    add<TeamCounts>();
    add<FightClock>();
    add<ActionOrder>();
    add<SuperLamps>();
    // Fills the bench picture that addPanel() draws in the same mode only.
    if (m_fight.mode.game == GameMode::Ordinary) {
        add<EnemyBench>();
    }
    for (const Team team : kTeams) {
        add<TeamRaises>(team);
        if (m_fight.hasCaptain(team)) {
            add<CaptainGauge>(team);
        }
    }
}

// At once, also while the fight stands still.
void FightView::showEnemies(bool isShown) {
    constexpr float kLow = 0.9f;
    constexpr float kStretch = 0.1f;
    // Grows from nine tenths of its height only when it was hidden, so asking again while it is
    // shown doesn't restart the stretch.
    if (isShown && !m_enemies->isVisible()) {
        m_enemies->setScaleY(kLow);
        m_enemies->runAction(engine::ScaleTo::create(kStretch, 1));
    }
    m_enemies->setVisible(isShown);
    // Comes after the visibility is set, so that chips which ask areEnemiesShown() get the new
    // answer.
    for (CharacterChip* const chip : all<CharacterChip>()) {
        chip->follow();
    }
}

void FightView::addFigures() {
    for (const Team team : kTeams) {
        for (const FighterId id : m_fight.field[team]) {
            // Makes repeated calls harmless: whoever has a figure is passed over, and the dead get
            // none. Bar, glow and bubble are added together with the figure, so this one test
            // covers them too.
            if (!figure(id) && m_fight[id].action != Action::Dead) {
                add<Figure>(id);
                add<HealthBar>(id);
                add<GaugeGlow>(id);
                add<ShieldBubble>(id);
            }
        }
    }
}

Figure* FightView::figure(FighterId id) const {
    return m_elements.find<Figure>([id](const Figure& figure) { return figure.id() == id; });
}

bool FightView::holdsFight() const {
    return std::ranges::any_of(all<FightFilm>(), &FightFilm::isHeldFor) ||
           (m_isOpening && (!all<PassiveSign>().empty() || !all<EffectPlate>().empty()));
}

void FightView::tick() {
    for (const auto& player : m_scenery) {
        player->next();
    }
    m_elements.tick();
    m_elements.removeEnded();
    m_view.tick(*this);
    // Needs the camera's position and scale of this tick, so it follows the camera's own tick.
    moveScenery();
    m_fieldShake.tick();
    m_panelShake.tick();
    m_raises.tick();
    m_acts.tick();
    // holdsFight() is asked while m_isOpening is still true, so signs and plates also prolong the
    // opening. Those that ended in this tick are already removed and no longer count.
    if (m_isOpening && m_fight.phase != FightPhase::Opening && !holdsFight()) {
        m_isOpening = false;
        showEnemies(false);
    }
}

// What is far away moves less.
void FightView::moveScenery() {
    constexpr float kMiddle = 160;
    constexpr float kRise = 0.18f;
    constexpr float kNear = 0.2f;
    constexpr float kFar = 0.05f;
    // With the camera's node at x 60 and scale 1 this is 100: the near scenery moves 20 aside and
    // 3.6 up, the distant one 5 and 0.9. At x 160 both are at rest.
    const float x = (kMiddle - m_camera->getPositionX()) / m_camera->getScale();
    m_near->setPosition({x * kNear, x * kRise * kNear});
    m_far->setPosition({x * kFar, x * kRise * kFar});
}

void FightView::shake() {
    const Shake shake{ShakeType::Alternate, {4}, 6, 6, true};
    m_fieldShake.start(m_scroll, shake);
    m_panelShake.start(m_panel, shake);
}

void FightView::beginSkill(const Fighter& user) {
    // Set before liftUp(), which reads it. With the empty list only the user is lifted. For a
    // captain the camera stays where it is.
    m_skillUser = user.id;
    if (!user.isCaptain) {
        m_view.moveIn(user);
    }
    liftUp({});
}

void FightView::pickOut(const FighterList& fighters) {
    liftUp(fighters);
    m_view.moveOut(*this);
}

void FightView::liftUp(const FighterList& fighters) {
    for (Figure* const figure : m_elements.all<Figure>()) {
        // Both flags are set anew for each figure, so a later call replaces the earlier choice.
        // The user stays lifted even if he isn't in the list.
        figure->setLifted(figure->id() == m_skillUser || fighters.contains(figure->id()));
        figure->setDimmed(!figure->isLifted());
    }
}

void FightView::endSkill() {
    m_skillUser = NOBODY;
    for (Figure* const figure : m_elements.all<Figure>()) {
        figure->setLifted(false);
        figure->setDimmed(false);
    }
    // Only films that belong to the skill are cut short; others play on and can still hold the
    // fight.
    for (FightFilm* const film : m_elements.all<FightFilm>()) {
        if (film->isOfSkill()) {
            film->end();
        }
    }
    m_view.moveOut(*this);
}

}  // namespace arenafight
