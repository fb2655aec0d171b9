/*
 * Turns a row of a master table into a gift for the reward lists. The row's type decides at
 * compile time which fields are read, so one template serves tables with different column names.
 */
#pragma once

#include "framework/json/ServerObject.h"
#include "ui/reward/RewardGroups.h"
#include "ui/util/UtilityForFile.h"

// What a row of a master table gives. The tables have other names for the same things.

template <class Row>
std::string getRewardPicture(const Row& row) {
    // If a type has several of these fields, the first in this order wins. One with none of them
    // must have rewardImageFileName, or it won't compile.
    if constexpr (requires { row.thumbnailImageFileName; }) {
        return row.thumbnailImageFileName;
    } else if constexpr (requires { row.thumbnailImage; }) {
        return row.thumbnailImage;
    } else if constexpr (requires { row.displayImage; }) {
        return row.displayImage;
    } else if constexpr (requires { row.displayIconImage; }) {
        return row.displayIconImage;
    } else {
        return row.rewardImageFileName;
    }
}

template <class Row>
RewardGroup::Gift getRewardGift(const Row& row) {
    RewardGroup::Gift gift;
    // Only type and id come from the JSON; the quantity is the row's own in both cases.
    if constexpr (requires { row.giftItemJson; }) {
        const JsonTree json(row.giftItemJson);
        const ServerObject item(json);
        gift.content.type = item.text("type");
        gift.content.id = item.integer("target_id");
    } else {
        gift.content.type = row.contentType;
        gift.content.id = row.contentId;
    }
    if constexpr (requires { row.descriptionDetail; }) {
        gift.description = row.descriptionDetail;
    } else {
        gift.description = row.description;
    }
    gift.content.quantity = row.quantity;
    // A picture that is not named or has no file leaves the content's image as it was.
    if (const std::string picture = getRewardPicture(row);
        !picture.empty() && UtilityForFile::isExistFile(picture)) {
        gift.content.image = picture;
    }
    return gift;
}
