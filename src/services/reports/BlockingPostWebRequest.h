// Posts a form with one file, as the report server expects it:
//
//   \r\n--BOUNDARY\r\nContent-Disposition: form-data; name="NAME";\r\n\r\nVALUE       for each field
//   \r\n--BOUNDARY\r\nContent-Disposition: form-data; name="data"; filename="data"\r\n
//   Content-Type: application/octet-stream\r\n\r\nTEXT\r\n--BOUNDARY--\r\n
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/web/Web.h"

namespace BlockingPostWebRequest {

using Fields = std::vector<std::pair<std::string, std::string>>;

// Returns at once; keep the transfer until it is done. The callback runs on the main thread once the server has taken
// the form. A failure is logged, and not tried again.
[[nodiscard]] WebTransfer SendDataAsync(const std::string& url, const Fields& data, const std::string& text,
                                        std::function<void()> callback, float timeoutSeconds = 100);

}  // namespace BlockingPostWebRequest
