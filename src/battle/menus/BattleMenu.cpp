/*
 * Carries a page over the battle through its life: nodes slide in, one answer is taken, they slide
 * out, and what was chosen follows. answer() stores the choice and starts the way out; finish()
 * ends the page and carries the choice out, called by the delay after the slides or earlier by
 * tick(). An explanation may lie in between: while it is open, the next answer just closes it. The
 * page's wait is a member and so lasts as long as the page object itself.
 */
#include "battle/menus/BattleMenu.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

constexpr engine::Color4 kDimming{0, 0, 0, 128};

}  // namespace

engine::Sprite* createMenuTitle(const BattleRun& run, const std::string& text) {
    const bool isBoard = MstAreaModel::isMapGameQuest(run.battle->quest.areaId);
    return UtilityForScene::createTitleSprite(
        text, false, isBoard ? UtilityForScene::title::BLUE : UtilityForScene::TitleLook());
}

BattleMenu::BattleMenu(BattleRun& run, const std::string& title, float titleRaise)
    : BaseScreenElement(run), m_wait(run.waits->hold(Wait::Menu)) {
    auto* page = engine::Node::create();
    page->addChild(engine::ColorLayer::create(kDimming));
    place(page, ScreenDepth::Menu);
    if (!title.empty()) {
        auto* sprite = createMenuTitle(run, title);
        sprite->setPosition(sprite->getPosition() + engine::Point{0, titleRaise});
        slideIn(sprite, UIAnimation::kLocationLeft);
    }
}

void BattleMenu::slideIn(engine::Node* node, UIAnimation::kHorizontalLocation from) {
    if (node) {
        m_node->addChild(node);
        // The place is noted before the animation moves the node; closeExplanation() brings it
        // back there.
        m_slides.push_back({node, from, node->getPosition()});
        UIAnimation::slidIn(node, from);
    }
}

void BattleMenu::slideInRow(engine::Node* node) {
    if (node) {
        m_node->addChild(node);
        m_rows.push_back(node);
        UIAnimation::slidingInOrder(node, static_cast<int>(m_rows.size()));
    }
}

void BattleMenu::answer(std::function<void()> then) {
    // What this answer would have led to is dropped.
    if (m_explanation) {
        closeExplanation();
        return;
    }
    if (std::exchange(m_hasAnswered, true)) {
        return;
    }
    SoundManager::playTapSE();
    m_then = std::move(then);
    for (const Slide& slide : m_slides) {
        UIAnimation::slidOut(slide.node, slide.side);
    }
    for (size_t i = 0; i < m_rows.size(); ++i) {
        // The reverse of the way in: of three rows the first gets 3 and the last 1.
        UIAnimation::slidingOutOrder(m_rows[i], static_cast<int>(m_rows.size() - i));
    }
    // The page may be gone before the delay is over, for instance when tick() has closed it.
    m_node->runAction(
        engine::Sequence::create({engine::Delay::create(UIAnimation::DEFAULT_DURATION),
                                  engine::Call::create(whileAlive(this, [this] { finish(); }))}));
}

void BattleMenu::explain(RZPopupWindow* explanation, Explains where) {
    if (!explanation || m_explanation || m_hasAnswered) {
        return;
    }
    SoundManager::playTapSE();
    m_explanation = explanation;
    m_explains = where;
    explanation->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_node->addChild(explanation, 1);
    if (where == Explains::OverPage) {
        UIAnimation::showPopup(explanation);
        return;
    }
    // Rows stay where they are; what came by slideIn() makes room.
    UIAnimation::slidIn(explanation);
    for (const Slide& slide : m_slides) {
        UIAnimation::slidOut(slide.node, UIAnimation::kLocationLeft);
    }
}

void BattleMenu::closeExplanation() {
    // Cleared first, so that the next answer counts for the page again.
    RZPopupWindow* const explanation = std::exchange(m_explanation, nullptr);
    if (!explanation) {
        return;
    }
    SoundManager::playTapSE();
    if (m_explains == Explains::OverPage) {
        explanation->removeFromParent();
        return;
    }
    UIAnimation::slidOut(explanation, UIAnimation::kLocationRight,
                         engine::Call::create([explanation] { explanation->removeFromParent(); }));
    for (const Slide& slide : m_slides) {
        // The way out may still be running; without the stop and the noted place the node would
        // come in to wherever it had got.
        slide.node->stopAllActions();
        slide.node->setPosition(slide.place);
        UIAnimation::slidIn(slide.node, UIAnimation::kLocationLeft);
    }
}

void BattleMenu::finish() {
    // Both the delay and tick() lead here, but the choice may follow just once.
    if (hasEnded()) {
        return;
    }
    end();
    // What follows takes its own wait before this one's goes.
    if (m_then) {
        m_then();
    }
}

void BattleMenu::tick() {
    const DirectorState state = m_run.logic->state();
    const bool hasActionBegun =
        m_run.waits->any({Wait::Skill, Wait::Change}) || !m_run.battle->allStopped(Team::Allies);
    // Some menus make way for an action; all go when the battle is over for the player.
    if ((hasActionBegun && makesWay()) || state == DirectorState::QuestEnd ||
        state == DirectorState::CoopPartnerRetire) {
        // An answer already given is carried out at once; without one nothing follows.
        finish();
    }
}

bool BattleMenu::message(const Message& message) {
    // Once an answer has been given, the key is no longer claimed.
    if (message.kind == Message::Kind::BackKey && !m_hasAnswered) {
        goBack();
        return true;
    }
    return false;
}

}  // namespace Quest
