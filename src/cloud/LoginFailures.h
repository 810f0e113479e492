#pragma once
#include <exception>

// What a failed login or log-out means
namespace Veltrix::AccountServices::Login::Utilities::LoginAccessControllerExtensions {
// Whether the server no longer knows the user. Nothing else keeps a child from what lies on its tablet, least of all a missing network.
bool IsRefusal(const std::exception_ptr& failure);
bool IsConnectionLost(const std::exception_ptr& failure);
}
