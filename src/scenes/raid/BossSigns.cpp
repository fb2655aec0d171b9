/*
 * Builds the small parts that tell a boss's state: gauge, emblem, health text, level number and
 * centred lines. The functions keep nothing between calls; they make a fresh node or string from
 * their arguments, and addLine also hangs its line on the parent it is given. Which attribute
 * applies at which health is decided by gaugeParts and emblemAt.
 */
#include "scenes/raid/BossSigns.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/RaidRules.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;

Node* BossSigns::createGauge(const Quest::RaidBoss& boss, int ownEmblem) {
    const engine::Size size = rzlayout::vinclabattle_areaselect::BOSSINFO_HP_GAUGE.getRect().size();
    Node* gauge = Node::create();
    gauge->setContentSize(size);
    for (const GaugePart& part : gaugeParts(boss, ownEmblem)) {
        Sprite* bar = UtilityForLayout::safeCreateForCCSprite(
            formatText(rzlayout::vinclabattle_areaselect::BOSSINFO_HP_GAUGE.getFilename(),
                       gaugeColor(part.emblem)));
        // The ends of a part are shares of the full width: on a gauge 200 wide, a part from 0.25
        // to 0.6 becomes a bar from 50 to 120. Its picture is cut out at that same place, so the
        // bar isn't squeezed and neighbours join without a shift.
        const auto from = static_cast<float>(part.from) * size.width;
        const auto to = static_cast<float>(part.to) * size.width;
        bar->setTextureRect({from, 0, to - from, size.height});
        bar->setAnchorPoint({0, 0});
        bar->setPosition({from, 0});
        gauge->addChild(bar);
    }
    return gauge;
}

Node* BossSigns::createEmblem(const Quest::RaidBoss& boss, int ownEmblem) {
    const std::string file = emblemFile(emblemAt(boss, ownEmblem, boss.health));
    return file.empty() ? nullptr : UtilityForLayout::safeCreateForCCSprite(file);
}

std::string BossSigns::healthText(const Quest::RaidBoss& boss, char separator) {
    const auto write = [separator](int64_t number) {
        const std::string digits = std::to_string(number);
        // With 0 as the separator the digits stay ungrouped; with a comma 1234567 turns into
        // 1,234,567.
        return separator ? UtilityForKorvel::delimit(digits, separator) : digits;
    };
    return formatText(rzresource::vinclabattle_areaselect::BOSS_HP.get(), write(boss.health),
                      write(boss.maxHealth));
}

Node* BossSigns::createLevel(int level, bool isRaised, bool endsHere) {
    constexpr float kStep = 12;
    const std::string digits = std::to_string(std::max(level, 0));
    Node* number = Node::create();
    // A number that ends here starts left of the node: 120 has three digits of 12 each, so they
    // stand at -36, -24 and -12. A level below 0 is written as 0.
    float x = endsHere ? -kStep * static_cast<float>(digits.size()) : 0;
    for (const char digit : digits) {
        Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(formatText(
            isRaised ? "vinclabattle_turbo_num_%d_on.png" : "vinclabattle_turbo_num_%d_off.png",
            digit - '0'));
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition({x, 0});
        number->addChild(sprite);
        x += kStep;
    }
    number->setContentSize({kStep * static_cast<float>(digits.size()), 0});
    return number;
}

void BossSigns::addLine(Node* parent, const std::string& text, const rzlayout::Layout& layout,
                        float up) {
    const engine::Rect rect = layout.getRect();
    RZTextArea* line =
        RZTextArea::createTextAreaAutoResizeHeight(text, rect.width,
                                                   {.pattern = layout.getFontPattern(),
                                                    .color = FontCodes::FONT_COLOR_NORMAL,
                                                    .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
                                                    .lineSpace = 2});
    // Only the height comes from the layout's place; sideways the line goes to the middle of the
    // parent, whose content size must be set before.
    line->setPosition({parent->getContentSize().width / 2, rect.y + up});
    parent->addChild(line, 3);
}
