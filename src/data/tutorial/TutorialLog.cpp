/*
 * Posts the step that a new player has reached to the server, but only for the numbers in a fixed
 * list: 14 is sent, while 15 returns before a request is made.
 */
#include "data/tutorial/TutorialLog.h"

#include <algorithm>

#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "net/http/RZHttpConnector.h"

void TutorialLog::report(int progress) {
    static constexpr int kCounted[] = {2, 6, 14, 22, 31, 38, 60, 88, 89, 94, 97, 105, 1000, 10000};
    if (std::ranges::count(kCounted, progress) == 0) {
        return;
    }
    const auto request = RZHttpConnector::create(KorvelCommon::m_host_app + "/tutorials/log",
                                                 lussetBase::Net::WebRequest::METHOD_POST);
    request->setRequestBody(rizud::alt_json::jsonObject({{"progress", progress}}));
    request->connect();
}
