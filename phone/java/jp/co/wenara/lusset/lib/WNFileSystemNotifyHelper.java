package jp.co.wenara.lusset.lib;

import java.io.IOException;
import java.nio.file.FileSystems;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.Paths;
import java.nio.file.StandardWatchEventKinds;
import java.nio.file.WatchEvent;
import java.nio.file.WatchKey;
import java.nio.file.WatchService;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/** Tells when a file, or something in a folder, changes. */
final class WNFileSystemNotifyHelper {
    private static final Map<String, WatchService> watches = new ConcurrentHashMap<>();

    private WNFileSystemNotifyHelper() {}

    static boolean initialize() {
        return true;
    }

    static void finalization() {}

    static boolean setPath(String path) {
        Path watched = Paths.get(path);
        boolean isFolder = Files.isDirectory(watched);
        try {
            WatchService service = FileSystems.getDefault().newWatchService();
            (isFolder ? watched : watched.getParent())
                    .register(
                            service,
                            StandardWatchEventKinds.ENTRY_CREATE,
                            StandardWatchEventKinds.ENTRY_MODIFY,
                            StandardWatchEventKinds.ENTRY_DELETE);
            watches.put(path, service);
            Thread thread =
                    new Thread(() -> watch(service, path, isFolder ? null : watched.getFileName()));
            thread.setDaemon(true);
            thread.start();
            return true;
        } catch (IOException failure) {
            return false;
        }
    }

    static void unsetPath(String path) {
        WatchService service = watches.remove(path);
        if (service != null) {
            try {
                service.close();
            } catch (IOException ignored) {
                // There is nothing left to close.
            }
        }
    }

    private static void watch(WatchService service, String path, Path file) {
        try {
            while (true) {
                WatchKey key = service.take();
                for (WatchEvent<?> event : key.pollEvents()) {
                    if (file == null || file.equals(event.context())) {
                        nativeCallbackFuncForReceiveNotify("NOTIFY_UPDATE", path);
                    }
                }
                key.reset();
            }
        } catch (InterruptedException | java.nio.file.ClosedWatchServiceException over) {
            // Nobody watches any longer.
        }
    }

    private static native void nativeCallbackFuncForReceiveNotify(String event, String path);
}
