#pragma once
#include "engine/standard.h"

enum class LogLevel { Info, Warning, Error };

// The one log. "{0}" stands for the first argument; a placeholder without an argument stays as it is.
namespace Log {
void Write(LogLevel level, std::string text);
std::string Fill(std::string_view pattern, std::initializer_list<std::string> arguments);

inline std::string ToText(std::string_view v) { return std::string(v); }
inline std::string ToText(const char* v) { return v ? v : ""; }
inline std::string ToText(const std::string& v) { return v; }
inline std::string ToText(bool v) { return v ? "True" : "False"; }
std::string ToText(double v);
std::string ToText(float v);
template <class T>
requires std::is_integral_v<T> || std::is_enum_v<T> std::string ToText(T v) {
  return std::to_string(static_cast<long long>(v));
}

template <class... A>
void Info(std::string_view pattern, const A&... a) {
  Write(LogLevel::Info, Fill(pattern, {ToText(a)...}));
}
template <class... A>
void Warning(std::string_view pattern, const A&... a) {
  Write(LogLevel::Warning, Fill(pattern, {ToText(a)...}));
}
template <class... A>
void Error(std::string_view pattern, const A&... a) {
  Write(LogLevel::Error, Fill(pattern, {ToText(a)...}));
}

// While it lives, a person sees nothing; sinks still get every line.
class Silence {
 public:
  Silence();
  ~Silence();
  Silence(const Silence&) = delete;
  Silence& operator=(const Silence&) = delete;

 private:
  bool before_;
};

// Collects the lines written while it lives, whichever thread writes them.
class Capture {
 public:
  Capture();
  ~Capture();
  Capture(const Capture&) = delete;
  struct Line {
    LogLevel level;
    std::string text;
  };
  std::vector<Line> Lines() const;
  std::vector<Line> Take();  // the lines until now, which it then no longer has
  bool Has(std::string_view part) const;
  int Count(LogLevel level) const;

 private:
  friend void Write(LogLevel, std::string);
  std::vector<Line> lines_;
};
}  // namespace Log
