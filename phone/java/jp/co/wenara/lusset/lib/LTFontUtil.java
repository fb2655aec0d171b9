package jp.co.wenara.lusset.lib;

/** Measures texts with the rasteriser that draws them, so that both come out equally wide. */
final class LTFontUtil {
    static final class TextProperty {
        int m_width;
        int m_height;
        int m_stringLength;
    }

    private LTFontUtil() {}

    /** Width, height and number of lines, in pixels; the phone provides it. */
    private static native int[] measure(String text, String font, float size, float maxWidth);

    static TextProperty getDrawSize(String text, String font, float size, float maxWidth) {
        int[] measured = measure(text, font, size, maxWidth);
        TextProperty property = new TextProperty();
        property.m_width = measured[0];
        property.m_height = measured[1];
        property.m_stringLength = measured[2];
        return property;
    }
}
