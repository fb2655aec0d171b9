#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;
class World;

// What players find in their inbox: mails with gifts, notices of the operators, friend requests.
class Mails {
public:
    explicit Mails(World& world);

    // With the members that the game gets. "gives" lists its gifts, each as [name, id, quantity]:
    // ["dpoint", 0, 3], a character perhaps with other values of his. Answers the mail's id.
    static int64_t send(Player& player, Json mail);
};

}  // namespace sample
