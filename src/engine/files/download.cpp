#include "engine/files/download.h"

#include <curl/curl.h>

#include "engine/files/assets.h"
#include "engine/files/files.h"

namespace {
ScriptedDownloads* script = nullptr;

void End(Download& download, Download::State state, std::string error = "") {
  download.state = state;
  download.error = std::move(error);
}
void EndWithStatus(Download& download, int status) {
  download.status = status;
  if (status < 400)
    End(download, Download::Done);
  else
    End(download, Download::HttpError, "The server answered with status " + std::to_string(status));
}

// Somewhere that bytes come from. Each call takes what is there and may end the download.
class Source {
 public:
  virtual ~Source() = default;
  virtual void Advance(Download& download) = 0;
};

class LocalFile : public Source {
 public:
  explicit LocalFile(size_t limit) : limit_(limit) {}
  void Advance(Download& download) override {
    std::string path = download.address.substr(5);
    if (path.starts_with("//")) path.erase(0, 2);
    if (!path.starts_with('/')) path = Assets::Root() + "/" + path;
    auto bytes = Files::Read(path, limit_);
    if (!bytes && Files::Exists(path))
      return End(download, Download::NetworkError, "The file is too large or unreadable");
    download.bytes = bytes.value_or("");
    EndWithStatus(download, bytes ? 200 : 404);
  }

 private:
  size_t limit_;
};

class Scripted : public Source {
 public:
  explicit Scripted(ScriptedDownloads::Answer answer) : answer_(std::move(answer)) {}
  void Advance(Download& download) override {
    if (answer_.frames < 0) return;
    ++frame_;
    download.expected = answer_.bytes.size();
    if (frame_ < answer_.frames) {
      download.bytes = answer_.bytes.substr(0, answer_.bytes.size() * size_t(frame_) / size_t(answer_.frames));
    } else if (!answer_.networkError.empty()) {
      End(download, Download::NetworkError, answer_.networkError);
    } else {
      download.bytes = answer_.bytes;
      EndWithStatus(download, answer_.status);
    }
  }

 private:
  ScriptedDownloads::Answer answer_;
  int frame_ = 0;
};

// All transfers share one set of connections, which moves on without waiting.
class Connections {
 public:
  static Connections& Get() {
    static Connections all;
    return all;
  }
  Connections() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
  }
  ~Connections() { curl_multi_cleanup(multi_); }

  void Add(CURL* transfer) { curl_multi_add_handle(multi_, transfer); }
  void Remove(CURL* transfer) {
    curl_multi_remove_handle(multi_, transfer);
    ended_.erase(transfer);
  }
  void Advance() {
    int running = 0, left = 0;
    curl_multi_perform(multi_, &running);
    while (CURLMsg* message = curl_multi_info_read(multi_, &left))
      if (message->msg == CURLMSG_DONE) ended_[message->easy_handle] = message->data.result;
  }
  std::optional<CURLcode> ResultOf(CURL* transfer) const {
    auto found = ended_.find(transfer);
    return found == ended_.end() ? std::nullopt : std::optional(found->second);
  }

 private:
  CURLM* multi_;
  std::map<CURL*, CURLcode> ended_;
};

class WebTransfer : public Source {
 public:
  WebTransfer(const std::string& address, Download::Limits limits) : limits_(limits), transfer_(curl_easy_init()) {
    auto set = [this](CURLoption option, auto value) { curl_easy_setopt(transfer_, option, value); };
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");  // whatever a redirection says
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_TIMEOUT_MS, long(limits.seconds * 1000));
    set(CURLOPT_BUFFERSIZE, 256L * 1024);
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_ERRORBUFFER, error_);
    set(CURLOPT_WRITEDATA, this);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t count, void* self) {
          return static_cast<WebTransfer*>(self)->Take({data, count});
        });
    Connections::Get().Add(transfer_);
  }
  ~WebTransfer() override {
    Connections::Get().Remove(transfer_);
    curl_easy_cleanup(transfer_);
  }

  void Advance(Download& download) override {
    download.bytes += std::exchange(arrived_, "");
    curl_off_t length = 0;
    curl_easy_getinfo(transfer_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    download.expected = length > 0 ? size_t(length) : 0;
    auto result = Connections::Get().ResultOf(transfer_);
    if (!result) return;
    long status = 0;
    curl_easy_getinfo(transfer_, CURLINFO_RESPONSE_CODE, &status);
    if (*result == CURLE_OK) return EndWithStatus(download, int(status));
    download.status = int(status);
    End(download, Download::NetworkError,
        isTooLarge_ ? "The file is larger than allowed"
        : *error_   ? error_
                    : curl_easy_strerror(*result));
  }

 private:
  size_t Take(std::string_view data) {
    received_ += data.size();
    isTooLarge_ = received_ > limits_.bytes;
    if (isTooLarge_) return 0;  // ends the transfer
    arrived_ += data;
    return data.size();
  }
  Download::Limits limits_;
  CURL* transfer_;
  char error_[CURL_ERROR_SIZE] = "";
  std::string arrived_;
  size_t received_ = 0;
  bool isTooLarge_ = false;
};

struct Active {
  std::weak_ptr<Download> download;
  std::unique_ptr<Source> source;
};
std::vector<Active>& All() {
  static std::vector<Active> all;
  return all;
}
}  // namespace

std::shared_ptr<const Download> Download::Start(std::string address, Limits limits) {
  auto download = std::make_shared<Download>();
  download->address = std::move(address);
  std::unique_ptr<Source> source;
  if (script) {
    script->addresses.push_back(download->address);
    source = std::make_unique<Scripted>(script->script_(download->address));
  } else if (download->address.starts_with("file:")) {
    source = std::make_unique<LocalFile>(limits.bytes);
  } else {
    Connections::Get();  // outlives the list
    source = std::make_unique<WebTransfer>(download->address, limits);
  }
  All().push_back({download, std::move(source)});
  return download;
}

void Download::RunAll() {
  if (All().empty()) return;
  std::erase_if(All(), [](const Active& a) { return a.download.expired(); });
  bool usesWeb = std::any_of(All().begin(), All().end(),
                             [](const Active& a) { return dynamic_cast<WebTransfer*>(a.source.get()); });
  if (usesWeb) Connections::Get().Advance();
  for (Active& active : All())
    if (auto download = active.download.lock()) active.source->Advance(*download);
  std::erase_if(All(), [](const Active& a) {
    auto download = a.download.lock();
    return !download || !download->IsRunning();
  });
}

float Download::Progress() const {
  if (state == Done) return 1;
  return expected > 0 ? std::min(float(bytes.size()) / float(expected), 1.0f) : 0;
}

ScriptedDownloads::ScriptedDownloads(std::function<Answer(const std::string&)> answers)
    : script_(std::move(answers)), before_(std::exchange(script, this)) {}
ScriptedDownloads::~ScriptedDownloads() { script = before_; }
