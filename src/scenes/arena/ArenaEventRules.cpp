/*
 * Builds the event's rules popup from the score boosts valid at server time and the rules text.
 * show() has createRules() stack framed groups of icons and coefficients into a Pile, which grows
 * upwards from zero. Whatever is to be read first must therefore be added last, and the code below
 * runs from the bottom of the popup to its top.
 */
#include "scenes/arena/ArenaEventRules.h"

#include "data/arena/CrewPower.h"
#include "data/arena/RumbleEvent.h"
#include "data/arena/ScoreBoosts.h"
#include "data/user/Login.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/paar_rule_popup.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/paar_rule_popup.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::paar_rule_popup;
using engine::Node;
using engine::Size;

namespace {

constexpr float kWidth = 250;
constexpr float kMargin = 8;

// Stacks what it gets, the last one on top.
class Pile {
public:
    // The content size leaves out the margin after the last node, while m_height includes it for
    // the next one. Heights 40 and 60 give centres at 20 and 48 + 30 = 78, a content height of 108
    // and an m_height of 116.
    void add(Node* node, float x = kWidth / 2) {
        const Size size = node->getBoundingBox().size();
        node->setPosition({x, m_height + size.height / 2});
        m_node->addChild(node);
        m_node->setContentSize({kWidth, m_height + size.height});
        m_height += size.height + kMargin;
    }
    float getHeight() const { return m_height; }
    Node* get() const { return m_node; }

private:
    Node* const m_node = Node::create();
    float m_height = 0;
};

// On a ground that is as high as it needs.
Node* createFramed(const char* ground, float width, Node* body) {
    // The body is placed by its middle, so its anchor is overwritten here; its content size must
    // be final by now, since the frame is measured from it.
    body->setAnchorPoint({0.5f, 0.5f});
    engine::NineSlice* const frame = engine::NineSlice::create(ground, {0, 0, 9, 9}, {4, 4, 1, 1});
    const float height = body->getContentSize().height + 2 * kMargin;
    frame->setContentSize({width, height});
    body->setPosition({width / 2, height / 2});
    frame->addChild(body);
    return frame;
}

Node* createText(const std::string& words) {
    constexpr float kInner = 220;
    return RZTextArea::createTextAreaAutoResizeHeight(words, kInner,
                                                      {.pattern = FontCodes::FONT_PATTERN_12});
}

Node* createRope() {
    return UtilityForLayout::safeCreateForCCSprite("common_line_rope_l.png");
}

Node* createIcons(const std::vector<int64_t>& ids) {
    constexpr int kColumns = 4;
    constexpr float kScale = 0.85f;
    const float cell = kWidth / kColumns;
    Node* grid = Node::create();
    std::vector<Node*> icons;
    for (const int64_t id : ids) {
        icons.push_back(UtilityForCharacter::createIconWithVersusMark(id));
    }
    // Rounds up, so a last row that isn't full still gets its height: five icons give (5 + 3) / 4
    // = 2 rows, and none give 0.
    const int rows = (static_cast<int>(icons.size()) + kColumns - 1) / kColumns;
    grid->setContentSize({kWidth, cell * static_cast<float>(rows)});
    grid->setAnchorPoint({0.5f, 0.5f});
    for (int i = 0; i < std::ssize(icons); ++i) {
        icons[i]->setScale(kScale);
        // Height counts from the bottom, so rows are turned round to start at the top. With a cell
        // of 250 / 4 = 62.5 and two rows, icon 0 is centred at 93.75 and icon 4 at 31.25.
        icons[i]->setPosition({cell * (static_cast<float>(i % kColumns) + 0.5f),
                               cell * (static_cast<float>(rows - i / kColumns) - 0.5f)});
        grid->addChild(icons[i]);
    }
    return grid;
}

Node* createRules(int64_t eventId) {
    constexpr const char* kGround = "assault_rumble_info_chara_bg_1.png";
    constexpr float kInnerWidth = 240;
    Pile pile;
    for (const ScoreBoost& boost : getScoreBoosts(eventId, Login::getServerTime())) {
        // Each boost gets its own pile, read from the top as coefficient, rope, icons.
        Pile group;
        group.add(createIcons(boost.characterIds));
        group.add(createRope());
        group.add(createFramed(
            "assault_rumble_info_chara_bg_2.png", kInnerWidth,
            createText(formatText(text::RULE_POPUP_BOOST_DESCRIPTION.get(), boost.coefficient))));
        pile.add(createFramed(kGround, kWidth, group.get()));
    }
    // A height above zero means that at least one boost was added; without any, the members' title
    // and its rope are left out.
    if (pile.getHeight() > 0) {
        pile.add(UtilityForLayout::safeCreateForCCSprite(
            rzlayout::paar_rule_popup::INFO_BASE_TITLE_MEMBER.getFilename()));
        pile.add(createRope());
    }
    // Added last, so the general rules stand at the very top.
    pile.add(createFramed(kGround, kWidth,
                          createText(getArenaRules(ArenaKind::AssaultRumble).getDescription())));
    return pile.get();
}

}  // namespace

void ArenaEventRules::show(RZNormalScene& screen) {
    static constexpr Size kGround{274, 280};
    const int64_t eventId = RumbleEvent::getInstance().get().eventId;
    // The Ref is copied into the callback below, which keeps the nodes alive until the popup asks
    // for its rows.
    const engine::Ref<Node> rules = createRules(eventId);
    const auto add = [rules](RZPopupWindow& popup) {
        UtilityForHelp::addOnGround(popup, rules, kGround);
    };
    const auto title = [](RZPopupWindow& popup) {
        UtilityForHelp::addListTitle(popup, text::RULE_POPUP_TITLE);
    };
    screen.popups().show({.rows = {title, add}, .buttons = {Popup::ok()}});
}
