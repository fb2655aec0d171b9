#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "db/models/user/MessageModel.h"
#include "net/http/RZHttpAgent.h"

// Takes the gifts of the inbox. Whatever the line does, each is credited once, together with the
// mark that its mail was read.
namespace GiftReceipt {

struct Gift {
    MessageModel::GIFT_TYPE type = MessageModel::GIFT_TYPE_NONE;
    int64_t contentId = 0;  // of the character or item
    int quantity = 1;
};

struct Outcome {
    enum class End { Received, Expired, CodeRefused, Maintenance, Failed } end = End::Failed;
    std::vector<Gift> gifts;  // of those that were taken together
    // Numbers of mails.
    int received = 0;
    int failed = 0;
    // For errands that are done by it.
    std::vector<QuestResult::Bonus> bonuses;
    // What the server says of a maintenance.
    std::string message;
    std::string code;

    bool hasJewels() const;
};
using Done = std::function<void(RZHttpAgent&, const Outcome&)>;

void receive(RZHttpAgent& agent, uint64_t messageId, Done done);
// Of a campaign; the gift comes as a mail of its own.
void useCode(RZHttpAgent& agent, const std::string& code, uint64_t messageId, Done done);

// The oldest mails that can be taken together, as many as the server takes at once.
struct Choice {
    std::vector<uint64_t> giftIds;
    std::vector<uint64_t> mailsWithoutGift;

    size_t size() const { return giftIds.size() + mailsWithoutGift.size(); }
};
int getMostAtOnce();
Choice chooseAll();
void receiveAll(RZHttpAgent& agent, const Choice& choice, Done done);

}  // namespace GiftReceipt
