// What the desktop's libraries keep until the end of the process is not ours to free.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libdbus\n";
}
