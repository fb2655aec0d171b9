/*
 * Keeps the mails of each player as JSON in his notes, with the gifts and notices that they carry.
 * Mails::send builds a mail and appends it; list shows those that haven't arrived yet, and the
 * gift routes hand out what is in them. Nothing here removes a mail: flags such as "arrived",
 * "taken" and "noticed" tell how far it has come, and they are independent of each other. A mail
 * that has left the list can therefore still be opened for its gift.
 */
#include "sample/server/features/Mails.h"

#include <algorithm>
#include <map>

#include "framework/core/Clock.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kMails = "mails";
constexpr int64_t kPageSize = 100;
enum { TYPE_MAIL = 1, TYPE_IMPORTANT = 3, TYPE_IMPORTANT_GIFT = 4 };

// What the player has as a number; everything else is an item or a character.
const std::map<std::string, const char*> kFigures{
    {"dpoint", "dpoint"},
    {"money", "current_money"},
    {"fellowship_point", "current_fellowship_point"},
    {"exchange_point", "current_exchange_point"},
    {"item_quest_key", "current_item_quest_key_quantity"},
    {"item_super_jewel", "current_super_jewel"},
    {"item_ship_enhance", "current_item_ship_enhance_quantity"},
    {"coop_medal", "current_coop_medal"},
    {"limited_gacha_medal", "limited_gacha_medal"},
};

// Makes the array at the first use, so that callers can loop and append at once. The reference
// leads into the notes, and appending may move the mails: don't hold on to a single mail across a
// call of send.
Json& mailsOf(Player& player) {
    Json& mails = player.notes[kMails];
    if (mails.is_null()) {
        mails = Json::array();
    }
    return mails;
}

// The name says which number to compare: "id", "gift_id" or "admin_gift_id". A mail without that
// key counts as 0.
Json* findMail(Player& player, const char* name, int64_t id) {
    for (Json& mail : mailsOf(player)) {
        if (mail.value(name, int64_t{0}) == id) {
            return &mail;
        }
    }
    return nullptr;
}

bool isImportant(const Json& mail) {
    const int64_t type = mail.value("type", 0);
    return type == TYPE_IMPORTANT || type == TYPE_IMPORTANT_GIFT;
}

bool isUnreadNotice(const Json& mail) {
    return isImportant(mail) && !mail.value("noticed", false);
}

// What the player's start says that he finds.
void sendFirst(Player& player) {
    const Json first = player.notes.value("first_mails", Json::array());
    // Erased before sending, so that the first mails come once and not with every call of list.
    player.notes.erase("first_mails");
    for (const Json& mail : first) {
        Mails::send(player, mail);
    }
}

Json list(Player& player, const Request& request) {
    // Has to come before the loop, or the first mails would be missing from the first answer.
    sendFirst(player);
    Json waiting = Json::array();
    for (const Json& mail : mailsOf(player)) {
        if (!mail.value("arrived", false) && !mail.value("gone", false)) {
            waiting.push_back(mail);
        }
    }
    const auto total = static_cast<int64_t>(waiting.size());
    // Pages count from 1: page 2 covers the places 100 to 199. For page 0 or less the upper bound
    // of the loop is 0 or below, and the page stays empty.
    const int64_t first = (request.number("page", 1) - 1) * kPageSize;
    Json page = Json::array();
    for (int64_t i = std::max<int64_t>(first, 0); i < std::min(total, first + kPageSize); ++i) {
        page.push_back(waiting.at(i));
    }
    return {{"messagings", page},
            {"page_total", (total + kPageSize - 1) / kPageSize},
            {"delete_gift_ids", player.notes.value("withdrawn_gifts", Json::array())}};
}

Json noteArrival(Player& player, const Request& request) {
    // Only takes the mails out of list; their gifts stay open. Ids that the player doesn't have
    // are passed over.
    for (const Json& id : request.body.value("messaging_ids", Json::array())) {
        if (Json* const mail = findMail(player, "id", id)) {
            (*mail)["arrived"] = true;
        }
    }
    return Json::object();
}

// ---- gifts ----

bool hasExpired(const Json& mail) {
    const int64_t end = mail.value("gift_expire_at", int64_t{0});
    // An end of 0, or none at all, means that the gift stays. The second of the end itself already
    // counts as expired.
    return end != 0 && end <= Clock::wallSeconds();
}

// Counts entries and not quantities, as give makes one character of each entry. With 98 characters
// and a maximum of 100, a mail with two fits and one with three doesn't. A mail without characters
// passes even when the player is full.
bool hasRoom(const Player& player, const Json& mail) {
    int64_t characters = 0;
    for (const Json& gift : mail.at("gives")) {
        characters += gift.at(0) == "user_character" ? 1 : 0;
    }
    return characters == 0 || static_cast<int64_t>(player.characters().size()) + characters <=
                                  player.figure("max_character_total");
}

// Gives what the mail brings, in the form in which replies tell of it.
Json give(Player& player, Json& mail) {
    Json gifts = Json::array();
    // A gift is an array of name, id and quantity; a character may bring a fourth element with its
    // values.
    for (const Json& gift : mail.at("gives")) {
        const std::string name = gift.at(0);
        const int64_t id = gift.at(1);
        const int64_t quantity = gift.at(2);
        const auto figure = kFigures.find(name);
        if (name == "user_character") {
            Json values = gift.size() > 3 ? gift.at(3) : Json::object();
            values["quantity"] = quantity;
            gifts.push_back({{name, player.character(player.addCharacter(id, values))}});
        } else if (figure != kFigures.end()) {
            // The name in the mail differs from that of the figure: "money" raises
            // "current_money". The total is read after the gain, so the reply shows the new sum.
            player.gain(figure->second, quantity);
            gifts.push_back({{name,
                              {{"quantity", quantity},
                               {"content_id", id},
                               {"total", player.figure(figure->second)}}}});
        } else {
            // Any other name ends up here: the id alone decides which item he gets, and the name
            // just goes back in the reply.
            player.gainItem(id, quantity);
            gifts.push_back({{name, {{"content_id", id}, {"quantity", quantity}}}});
        }
    }
    mail["taken"] = true;
    return gifts;
}

Json takeGift(Player& player, const Request& request) {
    Json* const mail = findMail(player, "gift_id", request.id());
    if (!mail || mail->value("taken", false)) {
        throw Refusal{404, "このギフトはもうありません。"};
    }
    Json gifts = Json::array();
    // An expired gift is no error: the reply has an empty list, and the mail isn't marked as
    // taken.
    if (!hasExpired(*mail)) {
        if (!hasRoom(player, *mail)) {
            throw Refusal{400, "これ以上持てません。"};
        }
        gifts = give(player, *mail);
    }
    return {{"gifts", gifts}, {"current_user", player.figures}};
}

Json takeGifts(Player& player, const Request& request) {
    Json gifts = Json::array();
    Json taken = Json::array();
    Json left = Json::array();
    for (const Json& id : request.body.at("gift_ids")) {
        Json* const mail = findMail(player, "gift_id", id);
        // Unknown and already taken gifts are reported as received, though they bring nothing. An
        // id sent twice is thus given once. The flag also keeps the lines below from following a
        // null pointer.
        const bool isTaken = !mail || mail->value("taken", false);
        // Room is checked anew for each mail, since the ones before may have added characters. A
        // mail that fails goes to the failures and doesn't stop the rest.
        if (!isTaken && (hasExpired(*mail) || !hasRoom(player, *mail))) {
            left.push_back(id);
            continue;
        }
        taken.push_back(id);
        if (!isTaken) {
            for (Json& gift : give(player, *mail)) {
                gifts.push_back(std::move(gift));
            }
        }
    }
    return {{"receiving_success_gifts", gifts},
            {"receiving_success_gift_ids", taken},
            {"receiving_failure_gift_ids", left},
            {"current_user", player.figures}};
}

// The chosen gift of a campaign comes as a mail of its own.
Json useCode(Player& player, const Request& request) {
    const std::string code = request.body.at("code");
    for (Json& mail : mailsOf(player)) {
        const Json codes = mail.value("codes", Json::object());
        // The keys are the codes and each value is one gift. The mail as a whole is marked as
        // taken, so after one choice its other codes are refused too.
        if (const auto gift = codes.find(code); gift != codes.end()) {
            if (mail.value("taken", false)) {
                throw Refusal{404, "このコードはもう使われています。"};
            }
            // The new mail is built and the old one marked before send, because send appends to
            // the array in which this mail lies and may move it. The loop is left right afterwards
            // for the same reason.
            const Json sent = {{"title", mail.at("title")}, {"gives", {*gift}}};
            mail["taken"] = true;
            Mails::send(player, sent);
            return Json::object();
        }
    }
    throw Refusal{400, "このコードは使えません。"};
}

// ---- notices ----

Json checkNotices(Player& player, const Request&) {
    for (const Json& mail : mailsOf(player)) {
        if (isUnreadNotice(mail)) {
            throw Refusal{450, "重要なお知らせがあります。"};
        }
    }
    return Json::object();
}

Json readNotice(Player& player, const Request& request) {
    if (Json* const mail = findMail(player, "admin_gift_id", request.id())) {
        (*mail)["noticed"] = true;
    }
    return Json::object();
}

Json resetNotices(Player& player, const Request&) {
    bool isAny = false;
    for (Json& mail : mailsOf(player)) {
        if (isUnreadNotice(mail)) {
            // Brings unread notices back into list. Notices that were read keep their state, and
            // if there are no others the answer is 404.
            mail["arrived"] = false;
            isAny = true;
        }
    }
    if (!isAny) {
        throw Refusal{404, "no notices"};
    }
    return Json::object();
}

}  // namespace

int64_t Mails::send(Player& player, Json mail) {
    // The counter belongs to the world, so no two players get the same number from it. The first
    // mail gets 1001.
    Json& last = player.world.notes["last_mail"];
    const int64_t id = (last.is_null() ? 1000 : last.get<int64_t>()) + 1;
    last = id;
    Json full = {{"type", TYPE_MAIL}, {"achievement", "運営"}, {"received_at", nullptr},
                 {"user", nullptr},   {"message", ""},         {"message_summary", ""}};
    // What the sender gives wins over the defaults above. The id is set afterwards, so one that he
    // has sent along doesn't count.
    full.update(mail);
    full["id"] = id;
    const Json gives = full.value("gives", Json::array());
    if (!gives.empty()) {
        full["gift_id"] = id;
        if (!full.contains("gift_type")) {
            // A single gift lends the mail its name; several make an "item_group", and their names
            // follow in "group_types" as JSON text, such as ["dpoint","money"].
            full["gift_type"] = gives.size() == 1 ? gives.at(0).at(0) : Json("item_group");
        }
        if (gives.size() > 1) {
            Json types = Json::array();
            for (const Json& gift : gives) {
                types.push_back(gift.at(0));
            }
            full["group_types"] = types.dump();
        }
        full["character_count"] = std::ranges::count_if(
            gives, [](const Json& gift) { return gift.at(0) == "user_character"; });
    }
    if (isImportant(full)) {
        full["admin_gift_id"] = id;
    }
    mailsOf(player).push_back(std::move(full));
    return id;
}

Mails::Mails(World& world) {
    world.requests.add("GET /messagings.json", list);
    world.requests.add("GET,POST /messagings/received.json", noteArrival);
    world.requests.add("POST /gifts/*/receive.json", takeGift);
    world.requests.add("POST /gifts/bulk_receive", takeGifts);
    world.requests.add("POST /serial_campaigns/use.json", useCode);
    world.requests.add("GET /admin_gifts/check_important_notice.json", checkNotices);
    world.requests.add("POST /admin_gifts/reset_read_important_notice.json", resetNotices);
    world.requests.add("POST /admin_gifts/*/read_important_notice.json", readNotice);
}

}  // namespace sample
