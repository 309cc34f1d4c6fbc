/*
 * Sends queued mails by SMTP from one worker thread, so that callers of send() don't wait for the
 * mail server. send() checks the address and queues the mail, run() takes out one at a time, and
 * deliver() builds the letter and passes it to curl. The mutex guards the queue and the ending
 * flag, which also breaks off a transfer under way.
 */
#include "server/Mailer.h"

#include "engine/base/Log.h"
#include "engine/net/GameServerRecords.h"

#include <cstring>
#include <ctime>
#include <curl/curl.h>

namespace tindlewick::server {
namespace {

std::string base64(std::string_view text) {
    std::string out;
    net::Bytes{std::string(text)}.print(out);
    return out;
}

// As mail servers want it: lines end with CR and LF and are no longer than 76 letters.
std::string letterOf(const std::string& from, const Mail& mail) {
    char date[40];
    // The parts are taken in UTC to agree with the +0000 in the format.
    const auto now = std::time(nullptr);
    std::tm parts{};
    std::strftime(date, sizeof date, "%a, %d %b %Y %H:%M:%S +0000", gmtime_r(&now, &parts));
    // The subject goes in as base64, so line breaks in it can't end the header. The address goes
    // in as it is and relies on the check in send().
    auto letter = fmt::format("Date: {}\r\nFrom: <{}>\r\nTo: <{}>\r\nSubject: =?UTF-8?B?{}?=\r\nMIME-Version: 1.0\r\n"
                              "Content-Type: text/plain; charset=utf-8\r\nContent-Transfer-Encoding: base64\r\n\r\n",
                              date, from, mail.to, base64(mail.subject));
    const auto text = base64(mail.text);
    // Of 200 letters this makes lines of 76, 76 and 48; an empty text adds none.
    for (std::size_t at = 0; at < text.size(); at += 76) letter += text.substr(at, 76) + "\r\n";
    return letter;
}

struct Reading {
    std::string text;
    std::size_t at = 0;
    // Curl calls this until it returns 0, which means the end of the letter. With 100 bytes left
    // and room for 64 it copies 64, then 36, then none.
    static std::size_t next(char* to, std::size_t size, std::size_t count, void* self) {
        auto& reading = *static_cast<Reading*>(self);
        const auto part = std::min(size * count, reading.text.size() - reading.at);
        std::memcpy(to, reading.text.data() + reading.at, part);
        reading.at += part;
        return part;
    }
};

}

// The thread starts at once, which works because _thread is declared last: mutex, condition and
// queue exist by then.
Mailer::Mailer(MailSettings settings) : _settings(std::move(settings)), _thread([this] { run(); }) {}

Mailer::~Mailer() {
    {
        // Set under the lock, or the worker could miss it between checking its condition and
        // falling asleep, and join() would wait for good.
        std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_one();
    _thread.join();
}

void Mailer::send(Mail mail) {
    // An address that holds more than an address could add lines of its own.
    if (std::ranges::any_of(mail.to, [](unsigned char c) { return c <= 0x20 || c == 0x7F || c == '<' || c == '>'; }))
        return logWarning("A mail wasn't sent: its address is none");
    {
        std::lock_guard lock(_mutex);
        _waiting.push_back(std::move(mail));
    }
    _changed.notify_one();
}

void Mailer::run() {
    for (std::unique_lock lock(_mutex);;) {
        _changed.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
        if (_isEnding) return;
        const auto mail = std::move(_waiting.front());
        _waiting.pop_front();
        // The lock must be free during delivery: send() needs it, and so does the progress
        // callback, which runs on this same thread.
        lock.unlock();
        guarded([&] { deliver(mail); });
        lock.lock();
    }
}

void Mailer::deliver(const Mail& mail) {
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> sending(curl_easy_init(), curl_easy_cleanup);
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> receivers(curl_slist_append(nullptr, mail.to.c_str()),
                                                                          curl_slist_free_all);
    Reading letter{letterOf(_settings.from, mail)};
    // Curl reads the value as a variadic argument without conversion, so its type has to be exact:
    // long for numbers, hence the 1L below.
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(sending.get(), option, value); };
    set(CURLOPT_URL, _settings.server.c_str());
    set(CURLOPT_PROTOCOLS_STR, "smtp,smtps");
    set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!_settings.authorities.empty()) set(CURLOPT_CAINFO, _settings.authorities.c_str());
    if (!_settings.user.empty()) set(CURLOPT_USERNAME, _settings.user.c_str());
    if (!_settings.user.empty()) set(CURLOPT_PASSWORD, _settings.password.c_str());
    set(CURLOPT_MAIL_FROM, _settings.from.c_str());
    set(CURLOPT_MAIL_RCPT, receivers.get());
    set(CURLOPT_READFUNCTION, &Reading::next);
    set(CURLOPT_READDATA, static_cast<void*>(&letter));
    set(CURLOPT_UPLOAD, 1L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_TIMEOUT, 60L);
    // The server ends no later than its mail does.
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, static_cast<void*>(this));
    set(
        CURLOPT_XFERINFOFUNCTION, +[](void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
            // Anything but 0 makes curl give up, so the destructor's join() needn't wait for the
            // full timeout. The mail then counts as failed and is logged.
            auto& mailer = *static_cast<Mailer*>(self);
            std::lock_guard lock(mailer._mutex);
            return int(mailer._isEnding);
        });
    if (auto result = curl_easy_perform(sending.get()); result != CURLE_OK)
        logError("A mail couldn't be sent: {}", curl_easy_strerror(result));
}

}
