#pragma once

#include "db/master/MstSnsCampaignPost.h"
#include "db/models/Period.h"

// A message that the player can post to a social network for a reward.
class MstSnsCampaignPostModel : public masterdb9::MstSnsCampaignPost {
public:
    using MstSnsCampaignPost::MstSnsCampaignPost;

    bool inCurrent(int64_t now) const { return isOpen(now, *this); }
};
