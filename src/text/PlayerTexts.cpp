/*
 * Turns numbers from the player's data into words of the current language. Times go through Age,
 * which gives a count and a unit: the unit picks one of three texts and the count fills it.
 * Sign-in types map straight to a name.
 */
#include "text/PlayerTexts.h"

#include "db/models/user/MessageModel.h"
#include "db/models/user/SnsSignIn.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/sns_backup.h"

namespace {

using Age = MessageModel::Age;

std::string describe(const Age& age, const rzresource::StringResource& minutes,
                     const rzresource::StringResource& hours,
                     const rzresource::StringResource& days) {
    // Any unit but minutes and hours takes the text for days. An age of 3 in hours fills the
    // second text with 3.
    const auto& format = age.unit == Age::Unit::Minutes ? minutes
                         : age.unit == Age::Unit::Hours ? hours
                                                        : days;
    return formatText(format.get(), age.count);
}

std::string describeAge(const Age& age) {
    return describe(age, rzresource::common::MINUTE_AGO, rzresource::common::HOUR_AGO,
                    rzresource::common::DAY_AGO);
}

}  // namespace

std::string timeAgoText(int64_t seconds) {
    return describeAge(Age::of(seconds));
}

std::string timeLeftText(int64_t seconds) {
    return describe(Age::of(seconds), rzresource::common::MINUTE_LEFT,
                    rzresource::common::HOUR_LEFT, rzresource::common::DAY_LEFT);
}

// The model measures the age against the wall clock; the wording is the same as in timeAgoText().
std::string receiveTimeText(const MessageModel& message) {
    return describeAge(message.getReceiveTime(Clock::wallSeconds()));
}

std::string signInServiceName(int type) {
    switch (type) {
    case SnsSignIn::AUTH_SNS_TYPE_X:
    case SnsSignIn::AUTH_SNS_TYPE_FACEBOOK: return rzresource::sns_backup::SNS.get();
    case SnsSignIn::AUTH_SNS_TYPE_APPLE: return rzresource::sns_backup::APPLE_ID.get();
    case SnsSignIn::AUTH_SNS_TYPE_GOOGLE: return rzresource::sns_backup::GOOGLE.get();
    case SnsSignIn::AUTH_SNS_TYPE_PUBLISHER: return rzresource::sns_backup::MTID.get();
    // Unknown types end here as well, so an empty answer doesn't prove that there is no sign-in.
    default: return "";
    }
}
