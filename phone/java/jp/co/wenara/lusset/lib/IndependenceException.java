package jp.co.wenara.lusset.lib;

/** Ends the application on behalf of the native side. */
final class IndependenceException extends RuntimeException {
    private static final long serialVersionUID = 1L;

    IndependenceException(String message) {
        super(message);
    }
}
