#pragma once

namespace Quest {

class Actor;

// An element on the field that belongs to one character. In a battle for two the partner's
// characters and ours take turns there: what belongs to the others isn't seen.
class OfCharacter {
public:
    virtual ~OfCharacter() = default;
    virtual const Actor& bearer() const = 0;
};

}  // namespace Quest
