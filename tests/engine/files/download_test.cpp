/*
 * Runs downloads against a small server on the loopback address, against local files and against a
 * script that stands in for both. Download::Start hands back a shared handle at once, and the
 * tests then run frames of the world until the handle's state, status, bytes and error are
 * settled. The server lives on its own thread and picks its answer by the path, including answers
 * that are cut short, too large, redirected or never sent.
 */
#include "engine/files/download.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/files/files.h"
#include "engine/world/world.h"

namespace {
// Answers each request by its path, over a real connection.
class LocalServer {
 public:
  LocalServer() : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays zero, which lets the system choose a free one; getsockname then writes the
    // chosen port back into the same address for root.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    bind(socket_, reinterpret_cast<sockaddr*>(&address), length);
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &length);
    // Listening starts before the constructor returns, so a client that connects before the thread
    // reaches accept simply waits in the queue.
    listen(socket_, 8);
    root = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread_ = std::thread([this] { Serve(); });
  }
  ~LocalServer() {
    // The shutdown makes the blocked accept fail, which ends Serve. Only after the join may the
    // sockets be closed and unanswered_ be read, since the thread uses both until then.
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
    for (int client : unanswered_) close(client);
  }
  std::string root;

 private:
  void Serve() {
    // The close stands in the loop's step so that every continue passes through it as well.
    for (int client; (client = accept(socket_, nullptr, nullptr)) >= 0; close(client)) {
      // The buffer is zeroed and read one byte short, so the request always ends in a zero byte.
      char request[2048] = "";
      if (read(client, request, sizeof request - 1) <= 0) continue;
      // Takes what lies between the first two blanks: in "GET /table HTTP/1.1" the path starts at
      // 4 and the next blank is at 10, which gives the 6 characters "/table".
      std::string path = std::string(request).substr(4, std::string(request).find(' ', 4) - 4);
      if (path == "/silent") {
        // Keeps the connection open without a word, so the client runs into its time limit rather
        // than a closed connection. The loop's close then gets -1 and touches no socket.
        unanswered_.push_back(std::exchange(client, -1));
        continue;
      }
      std::string answer = Answer(path);
      (void)!write(client, answer.data(), answer.size());
    }
  }
  static std::string Answer(const std::string& path) {
    // The length is passed apart from the body so that an answer can promise more than it sends,
    // as "/cut" does with 8 for 4 bytes.
    auto with = [](std::string status, std::string more, std::string body, size_t length) {
      return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + more + "Content-Length: " + std::to_string(length) +
             "\r\n\r\n" + body;
    };
    if (path == "/table") return with("200 OK", "", "a,b", 3);
    if (path == "/large") return with("200 OK", "", std::string(50000, 'x'), 50000);
    if (path == "/cut") return with("200 OK", "", "half", 8);
    if (path == "/moved") return with("302 Found", "Location: /table\r\n", "", 0);
    // This redirect leads to a local file. The download must not follow it: it ends as a
    // NetworkError with the status 302 and no bytes.
    if (path == "/trap") return with("302 Found", "Location: file:///etc/passwd\r\n", "", 0);
    return with("404 Not Found", "", "gone", 4);
  }
  int socket_;
  std::vector<int> unanswered_;
  std::thread thread_;
};

class DownloadTest : public testing::Test {
 protected:
  using Handle = std::shared_ptr<const Download>;
  // Gives up after 3000 frames without a failure of its own; a download still running then shows
  // in the caller's checks.
  void Finish(const std::vector<Handle>& downloads) {
    for (int i = 0; i < 3000; ++i) {
      world.Frame(1.0 / 60);
      if (std::none_of(downloads.begin(), downloads.end(), [](auto& d) { return d->IsRunning(); })) return;
      // Frames alone could run through far faster than the server's thread can answer.
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  World world;
};

TEST_F(DownloadTest, ErrorsOfTheNetworkAndOfTheServerStayApart) {
  struct Case {
    const char* path;
    Download::State state;
    int status;
    const char* bytes;
    const char* error;
  };
  // A status of 0 means no answer came at all. What arrived before a break is kept, as for "/cut",
  // while an answer over the limit of 1000 bytes leaves nothing.
  const std::vector<Case> cases{
      {"/table", Download::Done, 200, "a,b", ""},
      {"/moved", Download::Done, 200, "a,b", ""},
      {"/missing", Download::HttpError, 404, "gone", "404"},
      {"/cut", Download::NetworkError, 200, "half", ""},
      {"/large", Download::NetworkError, 200, "", "larger than allowed"},
      {"/trap", Download::NetworkError, 302, "", ""},
      {"/silent", Download::NetworkError, 0, "", "timed out"},
  };
  LocalServer server;
  std::vector<Handle> downloads;
  for (const Case& c : cases)
    downloads.push_back(Download::Start(server.root + c.path, {.seconds = 0.3f, .bytes = 1000}));
  // Even a quick answer does not show before a frame has run.
  EXPECT_TRUE(downloads[0]->IsRunning());
  Finish(downloads);
  for (size_t i = 0; i < cases.size(); ++i) {
    EXPECT_EQ(downloads[i]->state, cases[i].state) << cases[i].path;
    EXPECT_EQ(downloads[i]->status, cases[i].status) << cases[i].path;
    EXPECT_EQ(downloads[i]->bytes, cases[i].bytes) << cases[i].path;
    // The expected text need only occur in the error; an empty one occurs in every text and so
    // asks for nothing.
    EXPECT_NE(downloads[i]->error.find(cases[i].error), std::string::npos) << downloads[i]->error;
  }
}

TEST_F(DownloadTest, LocalFilesAnswerOnTheNextFrame) {
  std::string file = Files::DataFolder() + "/news.txt";
  Files::Write(file, "fresh");
  // The second download allows 4 bytes for a file of 5, so it must fail although the file is
  // there.
  std::vector<Handle> downloads{Download::Start("file:" + file), Download::Start("file://" + file, {.bytes = 4}),
                                Download::Start("file:no/such file.csv"), Download::Start("nonsense://x")};
  EXPECT_TRUE(downloads[0]->IsRunning());
  world.Frame(1.0 / 60);
  EXPECT_EQ(downloads[0]->state, Download::Done);
  EXPECT_EQ(downloads[0]->bytes, "fresh");
  EXPECT_EQ(downloads[1]->state, Download::NetworkError);
  // A missing file answers with the status a web server would give.
  EXPECT_EQ(downloads[2]->status, 404);
  // The unknown scheme need not be settled within the first frame, so it is waited for.
  Finish(downloads);
  EXPECT_EQ(downloads[3]->state, Download::NetworkError);
}

TEST_F(DownloadTest, AScriptAnswersInItsPlace) {
  // The answer's frames say how long a download runs: 4 for "slow", and -1 for one that never
  // ends.
  ScriptedDownloads script([](const std::string& address) -> ScriptedDownloads::Answer {
    if (address == "slow") return {.bytes = "12345678", .frames = 4};
    if (address == "never") return {.frames = -1};
    return {.networkError = "unplugged"};
  });
  Handle slow = Download::Start("slow"), never = Download::Start("never"), broken = Download::Start("other");
  world.Frame(1.0 / 60);
  // One of four frames has passed, and three more below complete it.
  EXPECT_EQ(slow->Progress(), 0.25f);
  EXPECT_EQ(broken->error, "unplugged");
  for (int i = 0; i < 3; ++i) world.Frame(1.0 / 60);
  EXPECT_EQ(slow->bytes, "12345678");
  EXPECT_EQ(slow->Progress(), 1);
  EXPECT_TRUE(never->IsRunning());
  // The addresses are noted in the order in which the downloads were started, finished or not.
  EXPECT_EQ(script.addresses, (std::vector<std::string>{"slow", "never", "other"}));
}
}  // namespace
