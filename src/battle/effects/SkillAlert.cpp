/*
 * Puts a text in a decorated window that grows from 0.4 to full size within 0.1 seconds. The
 * constructor builds the window and picks its lifetime by the length of the text; tick() counts
 * that down, and message() cuts it short on a touch or a move.
 */
#include "battle/effects/SkillAlert.h"

#include <algorithm>

#include "engine/Actions.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

constexpr float kWidth = 200;
constexpr float kMargin = 10;
constexpr float kLeastHeight = 40;
constexpr size_t kLongText = 50;

}  // namespace

SkillAlert::SkillAlert(BattleRun& run, const std::string& text)
    : BaseScreenElement(run), m_ticksLeft(text.size() > kLongText ? 71 : 31) {
    auto* lines = RZTextArea::createTextAreaAutoResizeHeight(
        text, kWidth - kMargin,
        {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    // At least 40 high: a text 50 high gives 60, one 20 high still 40.
    const float height = std::max(kLeastHeight, lines->getContentSize().height + kMargin);
    RZGradientWindow* window = RZGradientWindow::createSmallDecorationWindow({kWidth, height});
    lines->setAnchorPoint({0.5f, 0.5f});
    lines->setPosition({kWidth / 2, height / 2});
    window->addChild(lines);
    window->setPosition({160, 320});
    window->setScale(0.4f);
    window->runAction(engine::ScaleTo::create(0.1f, 1));
    place(window, ScreenDepth::Help);
}

void SkillAlert::tick() {
    // A count of 31 ends on the 32nd tick.
    if (--m_ticksLeft < 0) {
        end();
    }
}

bool SkillAlert::message(const Message& message) {
    if (message.kind == Message::Kind::Began || message.kind == Message::Kind::Moved) {
        end();
    }
    return false;
}

}  // namespace Quest
