#pragma once

#include "engine/base/Type.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace tindlewick::server {

struct Mail {
    std::string to, subject, text;
};

/// A server that sends mails for this one, always by TLS.
struct MailSettings {
    std::string server;    ///< "smtps://mail.example.org" or "smtp://mail.example.org:587"; none: no mails are sent
    std::string user, password, from;
    std::string authorities;    ///< a file of certificates that are trusted instead of the system's
    FIELDS(server, user, password, from, authorities)
};

/// Sends one mail after another on a thread of its own. What can't be sent is logged, without who was to get it.
class Mailer {
public:
    explicit Mailer(MailSettings settings);
    ~Mailer();    ///< what isn't sent yet stays unsent
    void send(Mail mail);

private:
    void run();
    void deliver(const Mail& mail);

    MailSettings _settings;
    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Mail> _waiting;
    bool _isEnding = false;
    std::thread _thread;
};

}
