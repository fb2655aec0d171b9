/*
 * Lets the server stamp the player's login and builds the cards to show from its reply and the
 * master tables. execute() clears the old state, take() saves the user and walks through the
 * campaigns, and addCard() makes one card and credits today's gifts locally. The cards wait until
 * takeCards() hands them over, while the sum of jewels stays until the next execute() or empty().
 */
#include "data/start/LoginStamps.h"

#include "data/errand/BonusParser.h"
#include "data/errand/GiftCall.h"
#include "data/user/Goods.h"
#include "data/user/UserDataManager.h"
#include "framework/json/ServerObject.h"

namespace {

std::vector<LoginStampCard::Square> squaresOf(int64_t campaignId, int step) {
    std::vector<LoginStampCard::Square> squares;
    for (const auto& square :
         MstLoginStampSquareModel::getSquaresFromCampaignIdAndStep(campaignId, step)) {
        squares.push_back(
            {square, MstLoginStampBonusModel::getModelsFromSquareId(square.serverId)});
    }
    return squares;
}

}  // namespace

LoginStamps& LoginStamps::getInstance() {
    static LoginStamps instance;
    return instance;
}

void LoginStamps::empty() {
    m_cards.clear();
    m_jewels = 0;
}

void LoginStamps::execute(RZHttpAgent& agent, AsyncCallback done) {
    // Before the call, so that jewels don't add up over two runs. If the call fails, no old cards
    // are left either.
    empty();
    callServerForGifts(
        agent, {.path = "/user_login_stamp_campaigns/execute", .body = ""},
        [this](const JsonTree& reply) {
            take(reply);
            return ASYNC_RESULT_SUCCESS;
        },
        std::move(done));
}

void LoginStamps::take(yajl_val reply) {
    const ServerObject root(reply);
    // The user is saved even if no campaign follows; characters and cards are only looked at when
    // there is one.
    UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
    const auto campaigns = root.items("user_login_stamp_campaigns");
    if (campaigns.empty()) {
        return;
    }
    for (const yajl_val character : root.object("login_stamp_bonuses").items("user_characters")) {
        BonusParser::creditCharacter(character);
    }
    for (const yajl_val entry : campaigns) {
        const ServerObject campaign(entry);
        // Missing numbers become -1, which addCard() refuses. A default of 0 would pass its check
        // for step and day.
        addCard(campaign.integer("id", -1), static_cast<int>(campaign.integer("step", -1)),
                static_cast<int>(campaign.integer("day", -1)));
    }
}

void LoginStamps::addCard(int64_t campaignId, int step, int day) {
    const auto campaign = MstLoginStampCampaignModel::getModelFromCampaignId(campaignId);
    if (!campaign || step < 0 || day < 0) {
        return;
    }
    LoginStampCard card{*campaign, step, day, squaresOf(campaignId, step), {}};
    // With totalStep 3, step 2 is followed by 3, and step 3 by 1 if the campaign loops, else by
    // nothing. A campaign of a single card never has a next one, even if it loops.
    const bool hasNext = campaign->totalStep > 1 && (step < campaign->totalStep || campaign->loop);
    // The card is full when today's square is the last: 10 squares and day 10. std::cmp_equal
    // compares the unsigned size with the signed day.
    if (std::cmp_equal(card.squares.size(), day) && hasNext) {
        card.nextSquares = squaresOf(campaignId, card.nextStep());
    }
    for (const LoginStampCard::Square& square : card.squares) {
        // Only today's square is credited; those before it had their turn on their own day.
        if (square.square.day == day) {
            for (const MstLoginStampBonusModel& bonus : square.bonuses) {
                if (bonus.getContentType() == REWARD_CONTENT_JEWEL) {
                    // Jewels are summed for getJewels() besides being added to the goods: bonuses
                    // of 5 and 10 make 15.
                    m_jewels += bonus.quantity;
                }
                Goods::add(bonus.contentType, bonus.contentId, bonus.quantity);
            }
        }
    }
    m_cards.push_back(std::move(card));
}
