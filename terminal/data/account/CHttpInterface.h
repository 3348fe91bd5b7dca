#pragma once

// Requests to the account service, one after another, and their answers for the owner. Message thread.

#include <deque>
#include <initializer_list>
#include <memory>
#include <string>
#include <utility>

#include "data/account/UserInfo.h"

// Kinds of request, as the service numbers them.
namespace AccountRequest {

enum Kind { passwordLogin = 10001, visitorLogin = 10002, codeLogin = 10003, wechatLogin = 10004, logout = 10011,
            registration = 10013, passwordReset = 10014, phoneCode = 10015, wechatBinding = 10018, passwordChange = 10022,
            registrationCode = 10023 };

}

class CHttpInterface
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void onReply (int kind, bool ok, const std::string& text) = 0;      // may delete the client
    };

    void setListener (Listener* newListener)    { listener = newListener; }

    // All return false, with nothing sent, when a text that the request needs is empty.
    bool sendLoginRequest (int kind, const UserInfo&);                              // also wechatBinding
    bool requestLoginCode (const std::string& phone);
    bool requestPhoneCode (const std::string& phone);
    bool sendAccountCodeRequest (const UserInfo& account, const std::string& code);     // new account
    bool buildPhoneLoginRequest (const UserInfo& account, const std::string& code);     // new password for a phone
    bool changePassword (const std::string& name, const std::string& newPassword, const std::string& oldPassword);
    bool logout (const UserInfo&);

    bool send (int kind, const std::string& body, bool asGet, bool post);

    static inline int longestWait = 30000;              // for an answer: then the request has failed, and the next one goes out

private:
    struct HttpRequestRecord
    {
        int id = 0;
        std::string host;
        unsigned port = 0;
        std::string path, body;
        bool post = true;
    };

    bool sendCodeRequest (int kind, const std::string& phone);
    void sendFirst();
    void onResponse (int number, const std::string& text, bool ok);

    Listener* listener = nullptr;
    std::deque<HttpRequestRecord> queue;                // the first one is under way
    int underWay = 0;                                   // its number: an answer counts once, and for no other
    std::shared_ptr<void> alive = std::make_shared<int>();
};

// Every value percent-encoded: none can bring fields of its own.
std::string formText (std::initializer_list<std::pair<const char*, std::string>> fields);

std::string accountSignature (const std::string& time, const std::string& deviceId, const std::string& name, const std::string& key);
