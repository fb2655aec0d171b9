/*
 * Picks crews from a list of candidates within limits of places and cost. The constructor sorts
 * the candidates once, strongest first, and the choices below rely on that order. plain(),
 * powerful() and party() send a Building through the table kSteps, which gathers members and then
 * swaps stronger ones in; recommended() and least() choose without it. Crews are lists of pointers
 * into the builder's candidates, so they are good only while the builder lives.
 */
#include "data/arena/CrewBuilder.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "data/character/CharacterGroups.h"
#include "data/deck/ArenaDeck.h"

namespace {

using Member = CrewBuilder::Member;
using Crew = CrewBuilder::Crew;

constexpr size_t kPlaces = ArenaDeck::PLACES;
// The highest cost that counts as cheap; all others are dear.
constexpr int kCheap = 30;
// Only with exactly these costs does anybody count as a helper.
constexpr int kCheapHelper = 20;
constexpr int kDearHelper = 55;

// Of two with equal power the cheaper one comes first: 500 at cost 20 before 500 at cost 55.
bool isStronger(const CrewCandidate& a, const CrewCandidate& b) {
    return a.power != b.power ? a.power > b.power : a.cost < b.cost;
}

bool contains(const std::vector<int>& list, int value) {
    return std::ranges::count(list, value) > 0;
}

bool isHelper(const CrewCandidate& candidate, const CrewWish& wish) {
    return wish.passiveSkills.contains(candidate.character->piratesPassiveSkillId) &&
           (candidate.cost == kCheapHelper || candidate.cost == kDearHelper);
}

enum class Move {
    Add,   // takes the place of his double, too
    Fill,  // only free places
    Swap,  // takes the place of somebody weaker
};
// Whom an exchange may not push out. The leader stays in any case, and within a party take()
// replaces the step's own value.
enum class Stays { Nobody, Fitting, Helpers };

// One round over all candidates. What comes next depends on whether the crew is full then.
struct BuildStep {
    Move move;
    bool isForHelpers;
    bool isForFitting;
    bool isDear;
    Stays stays;
    int whenFull;
    int otherwise;
};
constexpr int kEnd = -1;
// The letters number the rows of kSteps, so both have to keep the same order. take() also asks for
// D and G by name.
enum { A, B, C, D, E, F, G, H, I };
// If A fills the crew, D and E follow, which only exchange members. If helpers don't fill it, the
// way is A, B, C, F, G and then H or I. Each row leads to a later one or to the end, so run()
// comes to a stop.
constexpr BuildStep kSteps[]{
    {Move::Add, true, true, false, Stays::Nobody, D, B},
    {Move::Add, true, false, false, Stays::Fitting, E, C},
    {Move::Fill, true, true, true, Stays::Nobody, D, F},
    {Move::Swap, true, true, true, Stays::Nobody, E, E},
    {Move::Swap, true, false, true, Stays::Fitting, kEnd, kEnd},
    {Move::Fill, true, false, true, Stays::Nobody, kEnd, G},
    {Move::Fill, false, false, false, Stays::Nobody, H, I},
    {Move::Swap, false, false, true, Stays::Helpers, kEnd, kEnd},
    {Move::Fill, false, false, true, Stays::Nobody, kEnd, kEnd},
};

class Building {
public:
    // Candidates and wish are kept by reference and have to outlive this object.
    Building(const std::vector<CrewCandidate>& candidates, const CrewWish& wish,
             std::set<int>* usedInParty = nullptr)
        : m_candidates(candidates), m_wish(wish), m_used(usedInParty) {}

    // Has to be called before run(), while the crew is empty, as finish() takes the first place
    // for the leader's.
    void setLeader(Member leader) {
        m_leader = leader;
        add(leader);
    }

    void run(int step) {
        while (step != kEnd) {
            take(kSteps[step], step);
            step = isFull() ? kSteps[step].whenFull : kSteps[step].otherwise;
        }
    }

    // Sorts the crew by power, behind the leader.
    Crew finish() {
        // exchange() doesn't replace the leader, so he is still first and can be left out of the
        // sorting.
        std::stable_sort(m_crew.begin() + (m_leader ? 1 : 0), m_crew.end(),
                         [](Member a, Member b) { return isStronger(*a, *b); });
        return m_crew;
    }

private:
    bool isFull() const { return m_crew.size() >= kPlaces; }

    void take(const BuildStep& step, int number) {
        // A party, and a crew without a wish, also let the stronger of two doubles in here.
        const bool isAdding =
            step.move == Move::Add || (number == G && (m_used || m_wish.passiveSkills.empty()));
        const Move move = isAdding ? Move::Add : step.move;
        // Within a party D may push out anybody but the leader, while the other steps spare those
        // who fit the wish.
        const Stays stays = !m_used ? step.stays : number == D ? Stays::Nobody : Stays::Fitting;
        // Exchanges without a double work from the back to the front. After each one the next
        // search begins one place further ahead: with 5 members at 4, then at 3.
        auto last = static_cast<ptrdiff_t>(m_crew.size()) - 1;
        for (const CrewCandidate& candidate : m_candidates) {
            if (move != Move::Swap && isFull()) {
                return;
            }
            if ((candidate.cost > kCheap) != step.isDear ||
                (step.isForHelpers && !isHelper(candidate, m_wish)) ||
                (step.isForFitting && !m_wish.isFor(*candidate.character)) ||
                (m_used && m_used->contains(candidate.character->characterId))) {
                continue;
            }
            const std::vector<size_t> doubles = findDoubles(candidate);
            // With one double the candidate can only take his place, and a Fill passes him over.
            // With two or more nothing is tried, since after an exchange another double would
            // remain beside him.
            if (doubles.size() == 1 && move != Move::Fill) {
                exchange(candidate, doubles.front(), stays);
            } else if (doubles.empty() && move != Move::Swap) {
                // Somebody too dear is skipped without ending the round, as a cheaper one further
                // down may still fit.
                if (m_cost + candidate.cost <= ArenaDeck::MOST_COST) {
                    add(&candidate);
                }
            } else if (doubles.empty()) {
                last -= exchangeFrom(last, candidate, stays);
            }
        }
    }

    bool exchangeFrom(ptrdiff_t last, const CrewCandidate& candidate, Stays stays) {
        for (ptrdiff_t place = last; place >= 0; --place) {
            if (exchange(candidate, static_cast<size_t>(place), stays)) {
                return true;
            }
        }
        return false;
    }

    std::vector<size_t> findDoubles(const CrewCandidate& candidate) const {
        std::vector<size_t> doubles;
        for (size_t place = 0; place < m_crew.size(); ++place) {
            if (CharacterGroups::isIdentical(*m_crew[place]->character, *candidate.character)) {
                doubles.push_back(place);
            }
        }
        return doubles;
    }

    bool isStaying(Member member, Stays stays) const {
        // A wish for all fits everybody; if that counted here, nobody could be pushed out under
        // Stays::Fitting.
        const bool isFitting = !m_wish.isForAll() && m_wish.isFor(*member->character);
        return member == m_leader || (stays == Stays::Fitting && isFitting) ||
               (stays == Stays::Helpers && isHelper(*member, m_wish));
    }

    // Checks neither cost nor places; that is up to the callers.
    void add(Member member) {
        m_crew.push_back(member);
        m_cost += member->cost;
        if (m_used) {
            m_used->insert(member->character->characterId);
        }
    }

    bool exchange(const CrewCandidate& candidate, size_t place, Stays stays) {
        Member& member = m_crew[place];
        // The cost of the one who leaves is free for the newcomer: at 200 in all, 55 in place of
        // 20 makes 235. He must also be stronger, so in a round, where candidates come strongest
        // first, nobody pushes out one who has just come in.
        const int cost = m_cost - member->cost + candidate.cost;
        if (isStaying(member, stays) || member->power >= candidate.power ||
            cost > ArenaDeck::MOST_COST) {
            return false;
        }
        if (m_used) {
            // Has to come before member is overwritten, which is a reference into the crew.
            // Whoever leaves is free again for the party's later crews.
            m_used->erase(member->character->characterId);
            m_used->insert(candidate.character->characterId);
        }
        member = &candidate;
        m_cost = cost;
        return true;
    }

    const std::vector<CrewCandidate>& m_candidates;
    const CrewWish& m_wish;
    // Who is in the crews of the party so far; null outside of a party.
    std::set<int>* m_used;
    Member m_leader = nullptr;
    Crew m_crew;
    int m_cost = 0;
};

// ---- who is recommended: the smaller number first, nothing for the others ----

constexpr int kFromGacha = 6;

std::optional<int> rankOfDear(const CrewCandidate& candidate) {
    // The index is the route: 2 gives rank 0, 3 gives 1, 8 gives 2, and 1, 4 and 5 give 3, while
    // -1 leaves out 0, 6 and 7. Routes beyond the table rank last with 999, as do negative ones,
    // which the cast makes huge.
    constexpr std::array<int, 9> kRanks{-1, 3, 0, 1, 3, 3, -1, -1, 2};
    const auto route = static_cast<size_t>(candidate.route);
    const int rank = route < kRanks.size() ? kRanks[route] : 999;
    return candidate.cost == kDearHelper && rank >= 0 ? std::optional(rank) : std::nullopt;
}

std::optional<int> rankOfCheap(const CrewCandidate& candidate) {
    constexpr int kHighRarity = 5;
    const CharacterDataLite& character = *candidate.character;
    if (candidate.cost != kCheapHelper) {
        return std::nullopt;
    }
    if (candidate.route == kFromGacha) {
        return character.isGashaLimitedCharacter() ? 1 : 0;
    }
    return character.rarity == kHighRarity && character.isRarityPlus &&
                   character.zurovezEraroCost == kCheapHelper
               ? std::optional(2)
               : std::nullopt;
}

Crew inRecommendedOrder(const std::vector<CrewCandidate>& candidates, const CrewWish& wish,
                        std::optional<int> (*rankOf)(const CrewCandidate&)) {
    std::vector<std::tuple<int, int, Member>> ranked;
    for (const CrewCandidate& candidate : candidates) {
        const auto rank = isHelper(candidate, wish) ? rankOf(candidate) : std::nullopt;
        if (rank) {
            // The number is negated so that higher ones come first within a rank: -300 before
            // -120.
            ranked.emplace_back(*rank, -candidate.logbookNumber, &candidate);
        }
    }
    // Equal ones stay in the order of their power.
    std::ranges::stable_sort(ranked, {}, [](const auto& each) {
        return std::pair(std::get<0>(each), std::get<1>(each));
    });
    Crew crew;
    for (const auto& [rank, number, member] : ranked) {
        crew.push_back(member);
    }
    return crew;
}

}  // namespace

bool CrewWish::isFor(const CharacterDataLite& character) const {
    return isForAll() || contains(attributes, character.attribute) ||
           contains(types, character.characterType) || contains(types, character.subCharacterType);
}

CrewBuilder::CrewBuilder(std::vector<CrewCandidate> candidates)
    : m_candidates(std::move(candidates)) {
    std::ranges::stable_sort(m_candidates, isStronger);
}

Crew CrewBuilder::plain() const {
    const CrewWish none;
    Building building(m_candidates, none);
    building.run(G);
    return building.finish();
}

Crew CrewBuilder::powerful(const CrewWish& wish) const {
    Building building(m_candidates, wish);
    building.run(A);
    return building.finish();
}

Crew CrewBuilder::recommended(const CrewWish& wish) const {
    constexpr int kOfEach = 4;
    const Crew dear = inRecommendedOrder(m_candidates, wish, rankOfDear);
    const Crew cheap = inRecommendedOrder(m_candidates, wish, rankOfCheap);
    if (dear.empty() && cheap.empty()) {
        return plain();
    }
    Crew crew;
    int taken[]{0, 0};
    // The first round takes those who fit, the second anybody, and the counts run on: 3 fitting
    // dear ones leave room for 1 more. That makes eight members at most, with a cost of up to 4 *
    // 55 + 4 * 20 = 300.
    for (const bool isForFitting : {true, false}) {
        for (const Crew* const group : {&dear, &cheap}) {
            int& count = taken[group == &cheap];
            for (const Member candidate : *group) {
                const bool isThere = std::ranges::any_of(crew, [candidate](Member member) {
                    return CharacterGroups::isIdentical(*member->character, *candidate->character);
                });
                if (count < kOfEach && !isThere &&
                    (!isForFitting || wish.isFor(*candidate->character))) {
                    crew.push_back(candidate);
                    ++count;
                }
            }
        }
    }
    std::ranges::stable_sort(crew, [](Member a, Member b) { return isStronger(*a, *b); });
    return crew;
}

Crew CrewBuilder::least() const {
    // Takes the one with the earliest insertTimestamp, alone in his crew. Among equal ones it is
    // the strongest, as the list is sorted.
    const auto first = std::ranges::min_element(m_candidates, {}, [](const CrewCandidate& each) {
        return each.character->insertTimestamp;
    });
    return first == m_candidates.end() || first->cost > ArenaDeck::MOST_COST ? Crew()
                                                                             : Crew{&*first};
}

std::array<Crew, 3> CrewBuilder::party(const CrewCandidate& leader,
                                       const std::array<CrewWish, 3>& wishes) const {
    std::set<int> used;
    std::array<Crew, 3> party;
    for (size_t i = 0; i < party.size(); ++i) {
        // The crews share one set, so a characterId stands in only one of them. They are built in
        // turn, and the first has the widest choice.
        Building building(m_candidates, wishes[i], &used);
        if (i == 0) {
            building.setLeader(&leader);
        }
        building.run(A);
        party[i] = building.finish();
    }
    return party;
}
