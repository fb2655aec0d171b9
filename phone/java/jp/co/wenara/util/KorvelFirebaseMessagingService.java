package jp.co.wenara.util;

import jp.co.wenara.phone.Device;

final class KorvelFirebaseMessagingService {
    private KorvelFirebaseMessagingService() {}

    static void subscribeFCMTopics(String topic) {
        Device.note("topic", topic);
    }

    static void unsubscribeFCMTopics(String topic) {
        Device.note("topic left", topic);
    }
}
