package jp.co.wenara.engine;

import jp.co.wenara.util.KeyboardHeightHelper;

/** The line in which the player types a text for the game. */
final class TextDialog {
    private static final int MODE_NUMBER = 2;
    private static final int MODE_PHONE = 3;
    private static final int MODE_DECIMAL = 5;
    private static final int FLAG_PASSWORD = 0;

    private static TextDialog open;

    private final String title;
    private final int mode;
    private final int flag;
    private final int maxLength;
    private String text;

    private TextDialog(String title, String text, int mode, int flag, int maxLength) {
        this.title = title;
        this.text = text;
        this.mode = mode;
        this.flag = flag;
        this.maxLength = maxLength;
    }

    static void showEditTextDialog(
            String title,
            String text,
            String titleFont,
            float titleSize,
            int mode,
            int flag,
            int returnType,
            int maxLength,
            String font,
            float size,
            int alignment,
            int x,
            int y,
            int width,
            int height,
            boolean isGreyedOut,
            int textColor,
            int placeholderColor,
            int dialogTextColor,
            int dialogColor,
            boolean isShown) {
        open = new TextDialog(title, text, mode, flag, maxLength);
        KeyboardHeightHelper.keyboardMoved(true);
    }

    /** Closes the dialog and hands the text over. */
    static void closeEditTextDialog() {
        TextDialog closed = open;
        open = null;
        if (closed != null) {
            KeyboardHeightHelper.keyboardMoved(false);
            GameActivity.queueEvent(() -> nativeTextEntered(closed.text));
        }
    }

    static void type(String more) {
        if (open == null) {
            return;
        }
        more.codePoints().filter(open::accepts).forEach(open::append);
    }

    static void erase() {
        if (open != null && !open.text.isEmpty()) {
            open.text = open.text.substring(0, open.text.offsetByCodePoints(open.text.length(), -1));
        }
    }

    static boolean isOpen() {
        return open != null;
    }

    /** The title and, on a second line, the text as the player sees it. */
    static String shown() {
        if (open == null) {
            return null;
        }
        int length = open.text.codePointCount(0, open.text.length());
        String typed = open.flag == FLAG_PASSWORD ? "*".repeat(length) : open.text;
        return open.title + "\n" + typed + "|";
    }

    private boolean accepts(int character) {
        boolean isDigit = character >= '0' && character <= '9';
        switch (mode) {
            case MODE_NUMBER:
                return isDigit;
            case MODE_DECIMAL:
                return isDigit || character == '.';
            case MODE_PHONE:
                return isDigit || "+-*#".indexOf(character) >= 0;
            default:
                return character >= ' ';
        }
    }

    private void append(int character) {
        if (maxLength < 0 || text.codePointCount(0, text.length()) < maxLength) {
            text += Character.toString(character);
        }
    }

    private static native void nativeTextEntered(String text);
}
