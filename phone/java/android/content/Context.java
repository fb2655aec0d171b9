package android.content;

/** What Java code hands around to name the running application. */
public class Context {}
