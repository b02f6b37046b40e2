// How a request to the game server ended: one number for everything. 0 is success, other values below 0x10000000 are
// the server's own (VJVaz::Status); then come the failures on this side, and last HTTP's.
#pragma once

namespace Krell {

struct QXVazStatusRange {
    enum : int {
        ApplicationStatusMin = 0,
        ApplicationStatusMax = 0x0FFFFFFF,
        InterfaceStatusMin = 0x10000000,
        InterfaceStatusMax = 0x1FFFFFFF,
        HTTPStatusMin = 0x20000000,
        HTTPStatusMax = 0x2FFFFFFF
    };
};

struct QXVazInterfaceStatus {
    enum : int {
        first = QXVazStatusRange::InterfaceStatusMin,
        OK = first,       // never given
        HTTPError,        // no connection, a broken or refused one, or no answer in time
        EmptyResponse,    // nobody answered and nothing failed
        JSONError,        // the answer can't be read
        MissingStatus,    // it doesn't tell how the server took the request
        NotImplemented,   // never given
        SerialiseError,   // the request lacks something that it must have: nothing was sent
        DeserialiseError, // the answer does
        NotAuthorised     // nobody is logged in: nothing was sent; or another player is by now
    };
};

// An answer of any other status than 200 gives HTTPStatusMin plus that status, whether it is named here or not.
struct QXVazHTTPStatus {
    enum : int {
        first = QXVazStatusRange::HTTPStatusMin,
        Continue = first + 100,
        SwitchingProtocols,
        Processing,
        OK = first + 200,
        Created,
        Accepted,
        NonAuthoritativeInformation,
        NoContent,
        ResetContent,
        PartialContent,
        MultiStatus,
        MultipleChoices = first + 300,
        MovedPermanently,
        Found,
        SeeOther,
        NotModified,
        UseProxy,
        TemporaryRedirect = first + 307,
        BadRequest = first + 400,
        AuthorizationRequired,
        PaymentRequired,
        Forbidden,
        NotFound,
        MethodNotAllowed,
        NotAcceptable,
        ProxyAuthenticationRequired,
        RequestTimeout,
        Conflict,
        Gone,
        LengthRequired,
        PreconditionFailed,
        RequestEntityTooLarge,
        RequestURITooLarge,
        UnsupportedMediaType,
        RequestedRangeNotSatisfiable,
        ExpectationFailed,
        UnprocessableEntity = first + 422,
        Locked,
        FailedDependency,
        UpgradeRequired = first + 426,
        InternalServerError = first + 500,
        MethodNotImplemented,
        BadGateway,
        ServiceTemporarilyUnavailable,
        GatewayTimeout,
        HTTPVersionNotSupported,
        VariantAlsoNegotiates,
        InsufficientStorage,
        NotExtende = first + 510
    };
};

} // namespace Krell
