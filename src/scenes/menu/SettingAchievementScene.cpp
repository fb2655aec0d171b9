/*
 * Lets the player put together a title from up to three parts. The ids picked are in m_title, the
 * texts to pick from in m_choices; a button for each part opens a list, and a pick there changes
 * m_title and redraws the buttons. The list and the popup with the categories open each other and
 * pass on the part and the category. All this stays on the device until the player taps OK: only
 * save() sends the title, and after success the whole of it is shown.
 */
#include "scenes/menu/SettingAchievementScene.h"

#include <algorithm>

#include "db/master/MstAchievementCategory.h"
#include "db/models/Rows.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/common.h"
#include "text/setting_achievement.h"
#include "ui/elements/Parts.h"
#include "ui/layout/achievement.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using masterdb9::MstAchievementCategory;
using UtilityForKorvel::addChildAt;
using namespace rzresource::setting_achievement;
namespace layout = rzlayout::achievement;

struct SettingAchievementScene::Part {
    int64_t PlayerTitle::*id;
    std::vector<TitleChoices::Entry> TitleChoices::*entries;
    const rzlayout::Layout& place;
};

// The order counts: tellTitle() composes the title from the parts 0, 1 and 2, and where titles
// aren't composed only the first is used. Front and back draw on the same achievements. Callbacks
// keep references to these rows, which is fine because the table is static.
const SettingAchievementScene::Part SettingAchievementScene::kParts[] = {
    {&PlayerTitle::front, &TitleChoices::achievements, layout::ACHIEVEMENT_BTN_1},
    {&PlayerTitle::conjunction, &TitleChoices::conjunctions, layout::ACHIEVEMENT_BTN_2},
    {&PlayerTitle::back, &TitleChoices::achievements, layout::ACHIEVEMENT_BTN_3},
};

namespace {

engine::Sprite* createPlate(const std::string& text, bool isChosen = false) {
    engine::Sprite* plate = UtilityForLayout::safeCreateForCCSprite(
        (isChosen ? layout::ACHIEVEMENT_BTN_ACTIVE : layout::ACHIEVEMENT_BTN).getFilename());
    // Taken from the normal plate also for the chosen one, so the text sits at the same place in
    // both.
    const engine::Size size = layout::ACHIEVEMENT_BTN.getRect().size();
    constexpr float kMargins = 16;
    RZSlideText* line = RZSlideText::create(text, {.width = static_cast<int>(size.width - kMargins),
                                                   .height = static_cast<int>(size.height),
                                                   .pattern = FontCodes::FONT_PATTERN_16});
    line->setLabelCenter();
    line->startInnerScheduler();
    // Its size is the text's, not that of the box in which the text is centred.
    addChildAt(plate, line, {kMargins / 2, 0}, {0, 0});
    return plate;
}

// The sign for titles of one category, or for all titles.
std::string signOf(std::optional<int64_t> category) {
    // Found by the server's id, but the picture is named after the row's own id. A category
    // without a row gets the sign for all titles.
    const auto row =
        category ? findRows<MstAchievementCategory>(MstAchievementCategory::ServerId == *category)
                       .first()
                 : std::nullopt;
    return row ? formatText("common_sort_%i.png", row->id.value()) : "common_sort_all.png";
}

// The button that narrows the titles: at its place on the screen, whatever holds it. It sleeps
// without an action.
void addFilterButton(engine::Node& holder, const std::string& sign,
                     const std::function<void()>& tap = {}) {
    // The layout gives a place on the screen, the button needs one within its holder. For an
    // unscaled holder whose lower left corner is at (20, 100), the place (50, 400) becomes (30,
    // 300).
    const auto at = [&holder](const rzlayout::Layout& place) {
        return holder.convertToNodeSpace(place.getCenterPoint());
    };
    RZCommonButton* const button =
        RZCommonButton::createSmallButton("", RZCommonButton::BUTTON_ORANGE);
    button->setTextLabelSprite(UtilityForLayout::safeCreateForCCSprite(sign));
    button->setPosition(at(layout::FILTER_BUTTON));
    button->setCallback(tap);
    // An empty function equals nullptr, so the button without an action is disabled. The priority
    // below depends on the same thing: a button with an action lies on a popup and has to get its
    // touches at the level of the popups.
    button->setEnabled(tap != nullptr);
    holder.addChild(UtilityForLayout::packageCommonButton(
                        button, tap ? ScreenPopups::BUTTON_PRIORITY : TouchPriority::LIST),
                    1);
    addPicture(holder, layout::CHANGE_FILTER_LABEL.getFilename(), at(layout::CHANGE_FILTER_LABEL),
               1);
}

std::string textOf(const std::vector<TitleChoices::Entry>& entries, int64_t id) {
    // NONE stands for no choice and is in none of the lists read, so its text is given here and
    // not looked up.
    return id == PlayerTitle::NONE ? std::string(NONE) : TitleChoices::textOf(entries, id);
}

}  // namespace

std::span<const SettingAchievementScene::Part> SettingAchievementScene::getParts() {
    // Where titles aren't composed, only the front part gets a button.
    return PlayerTitle::isComposed() ? std::span(kParts) : std::span(kParts).first(1);
}

void SettingAchievementScene::initAppearance() {
    addFrame();
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(layout::ACHIVEMENT_BG));
    setSceneTitleWithBackButton(SETTING_TITLE, true);
    setInformationBarText(SETTING_TITLE_DESCRIPTION);
    // Both have to be read before showParts(), which takes the texts of the buttons from them.
    m_choices = TitleChoices::read();
    m_title = PlayerTitle::read();
    showParts();
    RZMenuItemSprite* ok = UtilityForLayout::createRZMenuItemLabelSpriteFromRZLayout(
        layout::COMMON_BUTTON_RED_LARGE, rzresource::common::OK_STR);
    ok->setCallback([this] { save(); });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(ok, TouchPriority::LIST), 1);
    addFilterButton(*getBaseLayer(), "common_sort_all_black.png");
    startFade(2);
}

void SettingAchievementScene::showParts() {
    // Called again after each pick. All buttons hang below one node, so removing that clears the
    // old ones; on the first call there is none yet.
    if (m_buttons) {
        m_buttons->removeFromParent();
    }
    m_buttons = engine::Node::create();
    getBaseLayer()->addChild(m_buttons, 1);
    for (const Part& part : getParts()) {
        auto* button = RZMenuItemSprite::create(
            createPlate(textOf(m_choices.*part.entries, m_title.*part.id)));
        button->setPosition(part.place.getCenterPoint());
        button->setCallback([this, &part] {
            SoundManager::playTapSE();
            openList(part);
        });
        m_buttons->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
    }
}

// ---- the lists ----------------------------------------------------------------------------------

void SettingAchievementScene::openList(const Part& part, std::optional<int64_t> category) {
    constexpr float kHighest = 260;
    constexpr float kGap = 2;
    const engine::Size plate = layout::ACHIEVEMENT_BTN.getRect().size();
    // A copy, since the filter and the added entry below must not change m_choices: the buttons
    // and the other lists still need it whole.
    std::vector<TitleChoices::Entry> entries = m_choices.*part.entries;
    if (category) {
        std::erase_if(entries, [&](const auto& entry) { return entry.category != category; });
    }
    // Added after the filter, so the player can clear the part in any category, even one without
    // titles.
    entries.push_back({PlayerTitle::NONE, NONE});

    engine::Node* column = engine::Node::create();
    // Each entry takes its plate and a gap. With plates 30 high, three entries make 3 * 32 = 96,
    // and their upper edges lie at 96, 64 and 32.
    const float height = static_cast<float>(entries.size()) * (plate.height + kGap);
    column->setContentSize({plate.width, height});
    std::vector<ScrolledTaps::Area> taps;
    float y = height;
    for (const auto& entry : entries) {
        engine::Sprite* row = createPlate(entry.text, entry.id == m_title.*part.id);
        addChildAt(column, row, {0, y}, {0, 1});
        // The id is copied, because the entries end with this method while the taps come later.
        taps.push_back({row, [this, &part, id = entry.id] { choose(part, id); }});
        y -= plate.height + kGap;
    }
    const Popup popup{.rows = {PopupRow::scrolled(column, kHighest, std::move(taps))}};
    RZPopupWindow* const window = popup.create(ScreenPopups::BUTTON_PRIORITY);
    // Only achievements are narrowed by category; the list of conjunctions has no such button.
    if (part.entries == &TitleChoices::achievements) {
        const auto filter = [this, &part, category] { openFilter(part, category); };
        addFilterButton(*window, signOf(category), popups().closing(filter));
    }
    popups().show(window, popups().closing());
}

// The category is the one the list was showing. The back button returns to it, the button with the
// sign for all titles drops it.
void SettingAchievementScene::openFilter(const Part& part, std::optional<int64_t> category) {
    constexpr int kColumns = 5;
    constexpr float kSpacing = 30;
    // Makes the callback that reopens the list. Its parameter hides the outer category, so each
    // button carries its own.
    const auto show = [this, &part](std::optional<int64_t> category) {
        return [this, &part, category] { openList(part, category); };
    };
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    std::vector<engine::MenuItem*> buttons;
    for (const auto& row :
         findRows<MstAchievementCategory>().orderBy(MstAchievementCategory::Priority).all()) {
        const int number = row.id;
        engine::Sprite* label =
            engine::Sprite::create(formatText("common_sort_label%i.png", number));
        // A category whose label has no picture is left out of the popup.
        if (!label) {
            continue;
        }
        engine::Sprite* picture =
            UtilityForLayout::safeCreateForCCSprite("common_rule_btn_mini.png");
        const engine::Size& size = picture->getContentSize();
        addChildAt(picture, label, {size.width / 2, size.height / 2});
        auto* button = RZMenuItemSprite::create(picture);
        button->setCallback(popups().closing(show(row.serverId)));
        // In other languages than Japanese, a category without a title for this part is darkened
        // and can't be tapped. In Japanese it stays open to taps and leads to a list with nothing
        // but the entry for no choice.
        if (!isJapanese && std::ranges::count(m_choices.*part.entries, int64_t{row.serverId},
                                              &TitleChoices::Entry::category) == 0) {
            constexpr float kDark = 0.5F;
            UtilityForKorvel::multiplicationColorRecursive(button, kDark);
            button->setEnabled(false);
        }
        buttons.push_back(button);
    }
    // Refers to the local buttons, so it is of use only until this method returns and must not be
    // kept for later.
    const auto addCategories = [&buttons](RZPopupWindow& window) {
        window.addButtonsFromTopLeft(buttons, kSpacing, kColumns, kNoTag, {0, 0});
    };
    Popup popup{.buttons = {{.label = "",
                             .then = show({}),
                             .size = RZCommonButton::BUTTON_SMALL,
                             .picture = signOf({})},
                            {.label = "", .then = show(category), .isBack = true}}};
    if (!buttons.empty()) {
        popup.add({addCategories});
    }
    popup.add({UtilityForLayout::safeCreateForCCSprite("pop_line.png")});
    popups().show(popup);
}

void SettingAchievementScene::choose(const Part& part, int64_t id) {
    SoundManager::playTapSE();
    // Stored before showParts(), which reads it for the new text of the button. It isn't sent to
    // the server here.
    m_title.*part.id = id;
    showParts();
    popups().close();
}

// ---- the whole title ----------------------------------------------------------------------------

void SettingAchievementScene::save() {
    // While a request is running a further tap does nothing, so the title isn't sent twice.
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    // The title is copied at the tap: a part picked while the request is on its way doesn't change
    // what is sent.
    const auto request = [title = m_title](RZHttpAgent& agent, auto done) {
        title.save(agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // After a failure the picks stay as they are, and the player can tap OK again.
        if (result == ASYNC_RESULT_SUCCESS) {
            tellTitle();
        }
    });
}

void SettingAchievementScene::tellTitle() {
    constexpr int kWidth = 238;
    constexpr auto kLarge = FontCodes::FONT_PATTERN_16;
    // Here a part without a choice is empty, not the word that its button shows, which would
    // otherwise end up inside the title.
    const auto text = [this](const Part& part) {
        const int64_t id = m_title.*part.id;
        return id == PlayerTitle::NONE ? "" : textOf(m_choices.*part.entries, id);
    };
    const bool isComposed = PlayerTitle::isComposed();
    // A composed title may take several lines. Otherwise there is just one, the front part.
    const auto lines = isComposed ? composeTitle(text(kParts[0]), text(kParts[1]), text(kParts[2]))
                                  : std::vector{text(kParts[0])};
    const auto addTitle = [&lines](RZPopupWindow& window) {
        for (const std::string& line : lines | std::views::reverse) {
            window.addSlideText(line, kWidth, FontCodes::FONT_COLOR_NORMAL, kLarge);
        }
    };
    popups().show(
        {.rows = {{SET_TITLE_2, kLarge}, addTitle, {isComposed ? SET_TITLE_1.get() : "", kLarge}},
         .buttons = {Popup::ok()}});
}
