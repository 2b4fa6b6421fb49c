using Vorel.Debugging;

namespace Vorel.Saving.Cloud;

/// <summary>Reads the server's values once per installation. Can also upload all local ones.</summary>
public sealed partial class CloudSaving
{
    const string Unknown = "UNKNOWN";

    public void ReadCloudData()
    {
        _readAttemptTimer = null;
        if (_readingData) return;
        _readingData = true;
        Action<TableKey> onSuccess = ReadSuccess;
        if (_sendLocalDataOnLaunch)
        {
            _sendLocalDataOnLaunch = false;
            Store.Save(SendLocalKey, false);
            if (merge == null) onSuccess = ReadSuccessUseLocalData;                       // a merge loses nothing of either side
        }
        foreach (var table in Tables)
        {
            Devorel.Log(DebugTag, "-CloudSaving- Read being performed for table: " + table.TableName);
            CloudRequest.Read(_configuration!.TargetUrl, PublicId, new() { TableName = table.TableName }, onSuccess, ReadError);
        }
        if (Tables.Length == 0) _readingData = false;
    }

    bool BeginResponse()
    {
        if (!_isInternetReachable)
        {
            ReadError(new("Unreachable Internet", WebResult.NoConnection, 0, null));
            return false;
        }
        _readingData = false;
        Store.Save(ReadKey, true);
        return true;
    }

    public void ReadSuccess(TableKey receivedTable)
    {
        if (!BeginResponse()) return;
        receivedTable.SaveKeys.RemoveAll(it => !TryCompleteRecord(receivedTable.TableName, it));
        Devorel.Log(DebugTag, $"-CloudSaving- Read received a table key with values: {receivedTable}");
        UpdateLocalTable(receivedTable);
        if (merge == null) Save(receivedTable);
        else Merge(receivedTable);
        if (Store.Load(ForceSyncKey, false))
        {
            Store.Save(ForceSyncKey, false);
            ForceSyncLocalData(true, (TableKey?)null);
        }
        OnReadComplete();
        Store.Save();                                                                     // at once, because the server is not read a second time
    }

    // Completes the record: the server does not always know the type of a value. Returns false for values that the game never declared or that cannot be decoded.
    bool TryCompleteRecord(string tableName, KeyValue record)
    {
        if (Array.Find(Tables, table => table.TableName == tableName) is not { } table) return false;
        var known = table.GetKeyValue(record.KeyName);
        if (known == null && table.GetWildcardKeyValue(record.KeyName) is { } pattern)
        {
            known = AddWildcardKey(tableName, record.KeyName, pattern, null);
            known.Undeclared = false;
        }
        if (known == null) return false;
        bool isEncoded = record.Type == Unknown && known.HasType(KeyValueType.String);
        record.Type = known.Type;
        record.IsEncrypted = known.IsEncrypted;
        record.CancelRead = known.CancelRead;
        return !isEncoded || CloudRequest.TryDecode(record);
    }

    // The store reports values that differ from the server's, so these are uploaded again.
    void Merge(TableKey received)
    {
        foreach (var it in received.SaveKeys)
        {
            foreach (var table in Tables)
                if (table.GetKeyValue(it.KeyName) is { } known)
                {
                    known.Value = it.Text;
                    known.ForceSend = known.Undeclared = false;
                }
            it.Value = merge!(it, LoadAsText(it));
        }
        Write(received);
    }

    public void ReadSuccessUseLocalData(TableKey receivedTable)
    {
        if (!BeginResponse()) return;
        Devorel.Log(DebugTag, $"-CloudSaving- Read UseLocalData received a table key with values: {receivedTable}");
        foreach (var table in Tables)
        {
            if (table.TableName != receivedTable.TableName) continue;
            foreach (var it in receivedTable.SaveKeys)
                if (table.GetKeyValue(it.KeyName) is { } local && local.IsDifferent(it.Value))
                    AddUpdateRequest(local.KeyName, local.Value, table.TableName, local);
        }
        OnReadComplete();
    }

    public void UpdateLocalTable(TableKey updatedTable)
    {
        foreach (var table in Tables)
        {
            if (table.TableName != updatedTable.TableName) continue;
            foreach (var it in updatedTable.SaveKeys)
                if (table.GetKeyValue(it.KeyName) is { } local) local.Value = it.Value;
        }
    }

    /// <summary>A pending local change wins over the server's value.</summary>
    public void Save(TableKey tableToSave)
    {
        Devorel.Log(DebugTag, $"-CloudSaving- Saving cloud data to disk from table: {tableToSave}");
        for (int i = _keysToSend.Count - 1; i >= 0; i--)
        {
            var queued = _keysToSend[i];
            if (queued.TableName != tableToSave.TableName) continue;
            for (int k = tableToSave.SaveKeys.Count - 1; k >= 0; k--)
            {
                var it = tableToSave.SaveKeys[k];
                if (queued.GetKeyValue(it.KeyName) is not { } waiting) continue;
                if (waiting.IsDifferent(it.Value)) tableToSave.SaveKeys.RemoveAt(k);
                else
                {
                    queued.SaveKeys.Remove(waiting);
                    Store.Save(it.KeyName + IsSentSuffix, true);
                }
            }
            if (queued.SaveKeys.Count == 0) _keysToSend.RemoveAt(i);
        }
        Write(tableToSave);
    }

    static void Write(TableKey tableToSave)
    {
        foreach (var it in tableToSave.SaveKeys.ToArray())
        {
            string text = it.Text;
            bool isInteger = it.HasType(KeyValueType.Int) && int.TryParse(text, NumberStyles.Integer, CultureInfo.CurrentCulture, out _);
            bool isFloat = it.HasType(KeyValueType.Float) && float.TryParse(text, NumberStyles.Float, CultureInfo.CurrentCulture, out float number)
                && float.IsFinite(number);
            if (!isInteger && !isFloat && !it.HasType(KeyValueType.String)) continue;
            Store.AddCloudKey(it.KeyName, it.IsEncrypted);
            it.Undeclared = false;
            if (isInteger) Store.Save(it.KeyName, int.Parse(text, CultureInfo.CurrentCulture), true);
            else if (isFloat) Store.Save(it.KeyName, float.Parse(text, CultureInfo.CurrentCulture), true);
            else Store.Save(it.KeyName, text, true);
        }
    }

    public void OnReadComplete()
    {
        var waiting = _readComplete;
        _readComplete = null;
        waiting?.Invoke();
    }

    public void ReadError(CloudRequestError error)
    {
        _readingData = false;
        long code = error.ResponseCode;
        if (error.Result == WebResult.NoConnection && !_isInternetReachable) _readUserDataOnInternetReturn = true;
        else if (error.Result == WebResult.NoConnection) ScheduleRetry(ref _readAttemptTime, ref _readAttemptTimer, ReadCloudData);
        else if (error.Result is not (WebResult.HttpError or WebResult.BadData) || code > 599) return;
        else if (IsTooLarge(code))
        {
            Devorel.LogError(DebugTag, "-CloudSaving- Read error. URI/Payload too long/large. Error code: " + code);
            LogHttpError(code, "read");
        }
        else if (code < 500) ScheduleRetry(ref _readAttemptTime, ref _readAttemptTimer, ReadCloudData);
        else
        {
            SendLocalDataNextTime();
            LogHttpError(code, "read");
        }
    }

    /// <summary>Uploads all declared values, or with sendExistingRemoteData only those that the server has.</summary>
    public void ForceSyncLocalData(bool sendExistingLocalData, bool sendExistingRemoteData)
    {
        Devorel.Log(DebugTag,
            $"-CloudSaving- Forcing a sync of local data to the cloud. sendExistingLocalData: {sendExistingLocalData} sendExistingRemoteData: {sendExistingRemoteData}");
        if (!sendExistingRemoteData)
        {
            ForceSyncLocalData(sendExistingLocalData, (TableKey?)null);
            return;
        }
        foreach (var table in Tables)
            CloudRequest.Read(_configuration!.TargetUrl, PublicId, table, answer => ForceSyncLocalData(false, answer), error =>
            {
                Devorel.LogError(DebugTag,
                    $"-CloudSaving- An error has occurred when reading data from table: {table.TableName} during the force sync process. Syncing all local data. Error: {error.ErrorMessage}");
                ForceSyncLocalData(sendExistingLocalData, (TableKey?)null);
            });
    }

    public void ForceSyncLocalData(bool sendExistingLocalData, TableKey? dataToForceSync)
    {
        foreach (var table in Tables)
            foreach (var it in table.SaveKeys)
            {
                if (dataToForceSync != null && !dataToForceSync.ContainsKey(it.KeyName) || sendExistingLocalData && !Store.ContainsKey(it.KeyName)) continue;
                it.ForceSend = true;
                if (Queued(table.TableName)?.ContainsKey(it.KeyName) != true) AddUpdateRequest(it.KeyName, it.Value, table.TableName, it);
            }
    }
}
