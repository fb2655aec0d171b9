#pragma once

#include <functional>
#include <string>

#include "data/social/GiftReceipt.h"

class RZNormalScene;

// The player opens a mail of the inbox: he reads it, gets its gift, keeps or deletes it.
struct MailVisit {
    RZNormalScene& screen;
    // The mail's, since its row may be made anew meanwhile.
    uint64_t id;
    // The list is to be shown anew.
    std::function<void()> changed;

    void open() const;

    // Shows the gifts of errands and a sign for new jewels, wherever a mail's gift is taken.
    static void celebrate(RZNormalScene& screen, const GiftReceipt::Outcome& outcome,
                          bool hasJewels);

private:
    // One that is protected stays.
    void askDeletion(bool liesOverMail) const;
    void erase() const;
    void receive() const;
    void show(bool hasJustReceived) const;
    void showTicket() const;
    void showCampaign() const;
    void showExpired() const;
    void tapped(int button) const;
    void protect() const;
    void leadToGacha() const;
    void choose(const std::string& code, const std::string& label) const;
    void useCode(const std::string& code) const;
};
