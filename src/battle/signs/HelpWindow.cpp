/*
 * Base of the windows that explain something while the player has time to read. While one lives it
 * holds Wait::Help, which keeps a HelpSign from opening another; its tick() moves the animations
 * and ends it as soon as mayStay() says no.
 */
#include "battle/signs/HelpWindow.h"

#include "battle/actors/Battle.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "engine/Actions.h"
#include "ui/richtext/RZTextParser.h"

namespace Quest {

bool mayExplain(const BattleRun& run) {
    return run.logic->mayPlayerAct() && run.battle->allStopped(Team::Allies);
}

HelpWindow::HelpWindow(BattleRun& run)
    : BaseScreenElement(run), m_wait(run.waits->hold(Wait::Help)) {}

HelpWindow::~HelpWindow() = default;

void HelpWindow::open(engine::Node* window, const engine::Point& middle) {
    constexpr float kSmall = 0.4f;
    constexpr float kSeconds = 0.1f;
    window->setPosition(middle);
    window->setScale(kSmall);
    window->runAction(engine::ScaleTo::create(kSeconds, 1));
    // The first window brings the layer along; later ones join it.
    if (m_node) {
        m_node->addChild(window);
    } else {
        auto* layer = engine::Node::create();
        layer->addChild(window);
        place(layer, ScreenDepth::Help);
    }
}

void HelpWindow::keepMoving(RZSSPlayer* player) {
    if (player) {
        m_players.emplace_back(player);
    }
}

void HelpWindow::tick() {
    for (const engine::Ref<RZSSPlayer>& player : m_players) {
        player->next();
    }
    if (!mayStay()) {
        end();
    }
}

bool HelpWindow::mayStay() const {
    // What a skill lets the player choose is explained, too.
    return mayExplain(m_run) || m_run.waits->any({Wait::Choice});
}

BriefTexts::BriefTexts() {
    // The switch is common to all texts, and the destructor turns it off whatever it was before,
    // so the lives of two such objects mustn't overlap.
    RZTextParser::setHidesSections(true);
}

BriefTexts::~BriefTexts() {
    RZTextParser::setHidesSections(false);
}

}  // namespace Quest
