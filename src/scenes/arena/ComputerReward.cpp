/*
 * Shows what a computer opponent gives, as an icon on his card and as a popup with the whole list.
 * Both read the rows of the master data for his id through contentsFor. The icon needs them only
 * when his own picture has no file, while the popup builds a row for each.
 */
#include "scenes/arena/ComputerReward.h"

#include "db/master/MstPiratesCpuReward.h"
#include "db/models/Rows.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_rival_select.h"
#include "ui/layout/Layout.h"
#include "ui/popup/Popup.h"
#include "ui/reward/RewardList.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForFile.h"

using engine::Node;
using Row = masterdb10::MstPiratesCpuReward;

namespace text = rzresource::zurovez_eraro_rival_select;

namespace {

// Empty for an opponent without rows, which addIcon has to allow for.
std::vector<RewardContent> contentsFor(int computer) {
    std::vector<RewardContent> contents;
    for (const Row& row : findRows<Row>(Row::PiratesCpuId == computer).all()) {
        contents.push_back({.type = row.contentType,
                            .id = row.contentId,
                            .quantity = static_cast<int>(row.quantity),
                            .title = row.description,
                            .image = row.rewardImageFileName});
    }
    return contents;
}

Node* createRow(const RewardContent& content) {
    constexpr engine::Size kSize{220, 44};
    constexpr float kIcon = 36;
    Node* const row = engine::make<Node>();
    row->setContentSize(kSize);
    // The icon is brought to a height of 36, so one of 72 is scaled by 0.5. Without an icon the
    // row still has its words, in the same place as in the other rows.
    if (engine::Sprite* const icon = engine::Sprite::create(content.getIconFilename())) {
        icon->setScale(kIcon / icon->getContentSize().height);
        icon->setPosition({kIcon, kSize.height / 2});
        row->addChild(icon);
    }
    RZSlideText* const label =
        RZSlideText::create(content.title.empty() ? content.getName() : content.title,
                            {.width = 130, .height = 16, .pattern = FontCodes::FONT_PATTERN_12});
    label->startInnerScheduler();
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({2 * kIcon, kSize.height / 2});
    row->addChild(label);
    return row;
}

}  // namespace

void ComputerReward::addIcon(Node& card, const ArenaOpponents::Computer& computer,
                             const rzlayout::Layout& place) {
    std::string file = computer.rewardImage;
    // The first reward stands in for a picture that has no file. If there is no reward either,
    // file is empty and the card stays without an icon.
    if (!UtilityForFile::isExistFile(file)) {
        const auto contents = contentsFor(computer.id);
        file = contents.empty() ? "" : contents.front().getIconFilename();
    }
    engine::Sprite* const icon = file.empty() ? nullptr : engine::Sprite::create(file);
    if (icon) {
        icon->setScale(0.65f);
        icon->setAnchorPoint({0, 0});
        icon->setPosition(place.getPoint());
        card.addChild(icon);
    }
}

void ComputerReward::show(RZNormalScene& screen, const ArenaOpponents::Computer& computer) {
    // Before the sound, so that a tap on a busy screen does nothing at all.
    if (screen.isBusy()) {
        return;
    }
    constexpr engine::Size kRows{248, 218};
    SoundManager::playTapSE();
    RewardList rows(kRows.width, {.height = kRows.height});
    const std::vector<RewardContent> contents = contentsFor(computer.id);
    // The list grows from its foot upwards, so the last reward goes in first and the first one
    // ends up on top, below the picture that is added after the loop.
    for (auto content = contents.rbegin(); content != contents.rend(); ++content) {
        rows.add(createRow(*content), 0);
    }
    rows.addPicture("ZurovezEraro_single_match_sub1.png");
    screen.popups().show({.title = text::REWARD_ITEM_TITLE,
                          .rows = {16, lines({formatText(text::PLATE_LOCK.get(), computer.name),
                                              rows.build(ScreenPopups::BUTTON_PRIORITY)})},
                          .buttons = {Popup::ok()}});
}
