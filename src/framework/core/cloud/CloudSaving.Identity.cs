using Vorel.Analytics;
using Vorel.Debugging;
using Vorel.UserData;
using Vorel.Utilities;

namespace Vorel.Saving.Cloud;

/// <summary>Identifies the player to the server. Nothing is sent or read before that has succeeded.</summary>
public sealed partial class CloudSaving
{
    bool isRejected;                                                                      // the server has no id for this player and assigns none

    public void ValidateUser(Action<bool> onComplete)
    {
        if (_isUserValidated) onComplete?.Invoke(true);
        else ValidateUser(() => onComplete?.Invoke(true), () => onComplete?.Invoke(false));
    }

    // Calls made while a validation runs or waits for a retry share its result.
    void ValidateUser(Action? success, Action? failure)
    {
        _logger.Log("Attempting to validate user...");
        _validationAttemptTimer = null;
        _onValidateSuccess -= success;
        _onValidateSuccess += success;
        _onValidateFailure -= failure;
        _onValidateFailure += failure;
        if (_validationInProgress)
        {
            _logger.Log("Validate user in progress. Appending callbacks...");
            return;
        }
        if (!CanValidate())
        {
            LogValidationState();
            EndValidation(false);
            return;
        }
        _validationInProgress = true;
        CloudRequest.Validate(_configuration!.TargetUrl, PublicId, PrivateId,
            _configuration.AccountTable, _configuration.DistributeNewIDs, OnValidated, ValidateError);
    }

    bool CanValidate() => !_isUserValidated && !isRejected && _configurationFileReceived
        && CloudUserData.Instance.UserDataLoaded && VorelUserData.Instance.UserDataLoaded
        && _configuration is { Enabled: true } && PrivateId.Length > 0 && (PublicId.Length > 0 || Store.Load(ActiveKey, false));

    void LogValidationState()
    {
        if (!_logger.DisplayLogs) return;
        _logger.Log("Unable to validate user due to one of the following being false.\n"
            + $"User is not validated: {!_isUserValidated}\nConfiguration file has been received from the server: {_configurationFileReceived}\n"
            + $"Vorel user data has finished loading: {VorelUserData.Instance.UserDataLoaded}\nCloud user data has finished loading: {CloudUserData.Instance.UserDataLoaded}\n"
            + $"Validation is not in-progress: {!_validationInProgress}\nConfiguration instance is not null: {_configuration != null}\n"
            + (_configuration != null ? $"CloudSaving configuration is enabled: {_configuration.Enabled}\n" : "")
            + $"Private ID is not null/empty: {PrivateId.Length > 0}\n"
            + (PublicId.Length > 0 ? "Public ID is not null/empty: true"
                : $"No Public ID found and SaveManager key \"{ActiveKey}\" (if cloud saving is active) is: {Store.Load(ActiveKey, false)}"));
    }

    void EndValidation(bool isValid)
    {
        var waiting = isValid ? _onValidateSuccess : _onValidateFailure;
        _onValidateSuccess = _onValidateFailure = null;
        waiting?.Invoke();
    }

    void OnValidated(string id)
    {
        if (!_isInternetReachable)
        {
            ValidateError(new("Unreachable Internet", WebResult.NoConnection, 0, null));
            return;
        }
        _validationInProgress = false;
        if (id.Length == 0)
        {
            _logger.Log("Validate user success but empty string received from the server. This could indicate CloudSaving.DistributeNewIDs is false in the configuration file and this device has no pre-existing public ID.");
            isRejected = true;
            EndValidation(false);
            return;
        }
        _logger.Log("Validate user success");
        _isUserValidated = true;
        bool isNew = id != PublicId;
        if (isNew)
        {
            Store.Save(ForceSyncKey, true);
            CloudUserData.Instance.SavePublicId(id);
            Store.Save(ReadKey, merge == null);                                           // with a merge, read again: the player may have played on another device
        }
        Devorel.Log(DebugTag, $"-CloudSaving- User ID is {(isNew ? "new" : "NOT new")}: {id} Matching private ID is: {PrivateId}");
        if (!IsReadComplete) ReadCloudData();
        else if (Store.Load(ForceSyncKey, false))
        {
            VorelTelemetry.LogEvent("CloudSavingReadCancelled");
            Store.Save(ForceSyncKey, false);
            ForceSyncLocalData(isNew, !isNew);
        }
        EndValidation(true);
    }

    void ValidateError(CloudRequestError error)
    {
        _validationInProgress = false;
        _logger.Log($"Validate user error occurred. Error message: {error.ErrorMessage}.\nHas result: {error.Result}.\nHTTP error code: {error.ResponseCode}.\nVorel Internet is reachable: {_isInternetReachable}");
        long code = error.ResponseCode;
        if (error.Result == WebResult.NoConnection)
        {
            if (_isInternetReachable) RetryValidation("Re-attempting to validate user in {0} seconds...");
            else
            {
                _validateUserOnInternetReturn = true;
                EndValidation(false);
            }
            return;
        }
        if (error.Result is not (WebResult.HttpError or WebResult.BadData)) return;
        if (code < 500)
        {
            if (IsTooLarge(code))
            {
                Devorel.LogError(DebugTag, "-CloudSaving- Validation user error. URI/Payload too long/large.");
                LogHttpError(code, "validation");
            }
            RetryValidation("Due to HTTP error 400 series re-attempting to validate user in {0} seconds...");
            return;
        }
        if (code <= 599)
        {
            SendLocalDataNextTime();
            LogHttpError(code, "validation");
            _logger.Log("Unable to re-attempt validate user due HTTP error 500 series. Attempt to validate will occur again next app launch.");
        }
        EndValidation(false);
    }

    void RetryValidation(string message)
    {
        if (ScheduleRetry(ref _validationAttemptTime, ref _validationAttemptTimer, () => ValidateUser(null, null)))
        {
            _logger.Log(string.Format(message, _validationAttemptTime));
            return;
        }
        _logger.Log("Unable to re-attempt validate user due to timeout. Attempt again next app launch.");
        EndValidation(false);
    }

    // Each retry waits five seconds longer, up to a minute. After that there are no more in this run.
    static bool ScheduleRetry(ref float delay, ref Timer? timer, Action attempt)
    {
        if (delay >= MaxRequestAttemptTime) return false;
        if (timer != null) return true;
        delay = Math.Min(delay + TimeBetweenRequestAttempts, MaxRequestAttemptTime);
        timer = new(delay) { OnDone = attempt };
        timer.Start();
        return true;
    }
}
