#pragma once

#include <set>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

// The kinds of characters that the player ever had, each with whatever evolves into it or from it.
class ObtainedCharacters {
public:
    enum Kind { ANY, SPECIAL_CLASS };
    explicit ObtainedCharacters(Kind kind = ANY);

    bool contains(int characterId) const;

private:
    std::set<int> m_characters;
};

// A picture of which each of its characters uncovers a part.
struct CharacterCollection {
    int id = 0;
    int priority = 0;
    std::vector<int> characterIds;
    std::set<int> obtained;
    bool hasEffect = false;  // moves when it is complete
    std::string copyrightFile;

    int countObtained() const;
    bool isComplete() const { return countObtained() == std::ssize(characterIds); }
};

// All collections, page by page.
class CollectionBook {
public:
    const std::vector<CharacterCollection>& getCollections() const { return m_collections; }
    bool isWhole() const { return m_isWhole; }
    void fetchMore(RZHttpAgent& agent, AsyncCallback done);

private:
    void read(yajl_val reply);

    std::vector<CharacterCollection> m_collections;
    // The lowest that was read so far: the server's next page goes on from it.
    int m_lastPriority = 0;
    bool m_isWhole = false;
};

// Jewels for so many characters of the special class.
struct CollectionReward {
    enum Type { NONE, STR, QCK, DEX, PSY, INT, OTHERS, LEVEL };

    Type type = NONE;
    int held = 0;
    int taken = 0;
    int open = 0;  // rewards that can be taken now
    int required = 0;
    int jewels = 0;  // for each reward

    int getOpenJewels() const { return open * jewels; }
    // How many more characters the next reward takes.
    int getMissing() const { return required * (taken + 1) - held; }
};

namespace CollectionRewards {

// Whether any can be taken, as the server last told.
inline bool isAnyOpen = false;

void fetch(RZHttpAgent& agent,
           std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<CollectionReward>)> done);
// Takes all open rewards of one kind. Their jewels are the player's at once.
void take(CollectionReward::Type type, RZHttpAgent& agent, AsyncCallback done);

}  // namespace CollectionRewards
