// Graphics drivers leave some memory behind. The sanitizers can only tell whose it was while the driver is still loaded,
// so here it never goes.
#ifdef __SANITIZE_ADDRESS__
extern "C" {
int dlclose(void*) { return 0; }
const char* __lsan_default_suppressions();
const char* __lsan_default_suppressions() { return "leak:libdbus\n"; }
}
#endif
