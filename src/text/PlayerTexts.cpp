#include "text/PlayerTexts.h"

#include "db/models/user/MessageModel.h"
#include "db/models/user/SnsSignIn.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/sns_backup.h"

std::string receiveTimeText(const MessageModel& message) {
    using Unit = MessageModel::Age::Unit;
    const MessageModel::Age age = message.getReceiveTime();
    const auto& format = age.unit == Unit::Minutes ? rzresource::common::MINUTE_AGO
                         : age.unit == Unit::Hours ? rzresource::common::HOUR_AGO
                                                   : rzresource::common::DAY_AGO;
    return formatText(format.get(), age.count);
}

std::string signInServiceName(int type) {
    switch (type) {
    case SnsSignIn::AUTH_SNS_TYPE_X:
    case SnsSignIn::AUTH_SNS_TYPE_FACEBOOK: return rzresource::sns_backup::SNS.get();
    case SnsSignIn::AUTH_SNS_TYPE_APPLE: return rzresource::sns_backup::APPLE_ID.get();
    case SnsSignIn::AUTH_SNS_TYPE_GOOGLE: return rzresource::sns_backup::GOOGLE.get();
    case SnsSignIn::AUTH_SNS_TYPE_PUBLISHER: return rzresource::sns_backup::MTID.get();
    default: return "";
    }
}
