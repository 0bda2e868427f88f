// Only for builds with memory checks, which also tell at the end what nobody has given back.
#ifdef __SANITIZE_ADDRESS__
// Drivers stay loaded, so that what they still hold is not taken for lost.
extern "C" int dlclose(void*) { return 0; }
// The window library keeps some bytes of each window.
extern "C" const char* __lsan_default_suppressions() { return "leak:libSDL2\n"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
#endif
