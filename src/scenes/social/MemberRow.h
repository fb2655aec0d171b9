/*
 * Declares the row that shows one alliance member, made only through the four static factories.
 * The public sizes are the ones the factories build with, so a list can measure its cells before a
 * row exists. Of its pieces a row remembers only the profile plate, for telling where a touch
 * fell.
 */
#pragma once

#include "data/social/Alliance.h"
#include "ui/social/PlateRow.h"

// A member of an alliance in a list. What is told of him differs with the list.
class MemberRow : public PlateRow {
public:
    static constexpr engine::Size MEMBER_SIZE{294, 75};
    static constexpr engine::Size APPLICANT_SIZE{294, 59};
    static constexpr engine::Size EVENT_SIZE{310, 70};

    static MemberRow* createMember(const AllianceMember& member);
    static MemberRow* createApplicant(const AllianceMember& applicant);
    static MemberRow* createInRaid(const AllianceMember& member);
    static MemberRow* createInArenaEvent(const AllianceMember& member);

    // Null in the rows of both events, because only addCard sets it.
    engine::Node* getProfile() const { return m_profile; }
    // The place is on the screen.
    bool isOnProfile(const engine::Point& place) const { return isOn(m_profile, place); }

private:
    static MemberRow* create(const engine::Size& size, const char* background);

    engine::Node* addPlate(const char* file, const engine::Point& place);
    void addWords(const std::string& text, const rzlayout::Layout& look, const engine::Point& place,
                  bool isPlain = false);
    // "place" is the right end of the text at half its height, not its left corner.
    void addValue(const std::string& text, const engine::Point& place, bool isSmall = false);
    void addFace(const AllianceMember& member, const engine::Point& place);
    void addCard(const AllianceMember& member, bool isApplicant);
    // "place" is the rank here and "x" the left end of the medal.
    void addMedal(const std::string& format, int place, float x);

    engine::Node* m_profile = nullptr;  // a child
};
