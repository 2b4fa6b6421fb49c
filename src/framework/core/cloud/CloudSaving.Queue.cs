using Vorel.Debugging;

namespace Vorel.Saving.Cloud;

/// <summary>The queue of changed values.</summary>
public sealed partial class CloudSaving
{
    const char EntrySeparator = '|', TableSeparator = '*', KeySeparator = '~';

    public void Save(string key, int value, bool isEncrypted) => QueueIfChanged(key, value.ToString(CultureInfo.CurrentCulture));
    public void Save(string key, float value, bool isEncrypted) => QueueIfChanged(key, value.ToString(CultureInfo.CurrentCulture));
    public void Save(string key, string value, bool isEncrypted) => QueueIfChanged(key, value ?? "");

    void QueueIfChanged(string key, string value)
    {
        foreach (var table in Tables)
        {
            if (table.GetKeyValue(key) is { IsWildcard: false } known)
            {
                if (!known.IsDifferent(value)) RemoveQueued(key, table.TableName);
                else
                {
                    known.Undeclared = false;
                    AddUpdateRequest(key, value, table.TableName, known);
                }
                return;
            }
            if (key.EndsWith(IsSentSuffix, StringComparison.Ordinal)) continue;
            if (table.GetWildcardKeyValue(key) is { } pattern)
                AddUpdateRequest(key, value, table.TableName, AddWildcardKey(table.TableName, key, pattern, value));
            return;
        }
    }

    TableKey? Queued(string tableName) => _keysToSend.Find(it => it.TableName == tableName);

    void RemoveQueued(string key, string tableName)
    {
        if (Queued(tableName) is not { } queued || queued.GetKeyValue(key) is not { } record) return;
        _currentBatchCount--;
        Store.Save(key + IsSentSuffix, !_sentKeys.Exists(it => it.ContainsKey(key)));
        queued.SaveKeys.Remove(record);
        if (queued.SaveKeys.Count == 0) _keysToSend.Remove(queued);
    }

    // isDeferred: waits for the next batch or the next change, so that a server that refused is not asked again at once.
    void AddUpdateRequest(string key, object? value, string tableName, KeyValue local, bool isDeferred = false)
    {
        if (!local.CanBeUploaded)
        {
            local.ForceSend = false;
            return;
        }
        var queued = Queued(tableName);
        if (queued?.GetKeyValue(key) is { } waiting)
        {
            if (waiting.IsDifferent(value)) waiting.Value = value;
            return;
        }
        if (queued == null) _keysToSend.Add(queued = new() { TableName = tableName });
        string previousText = local.Value == null ? "null" : local.Text;
        queued.SaveKeys.Add(new(local) { Value = value });
        Store.Save(key + IsSentSuffix, false);
        Devorel.Log(DebugTag,
            $"-CloudSaving- Key is different, marking for upload. Key: {key} from value: {previousText} to value: {value} force send: {local.ForceSend}");
        if (!_isUserValidated && local.CancelRead && !IsReadComplete)
        {
            Devorel.Log(DebugTag,
                "-CloudSaving- A request has been made and a read will no longer occur. A force sync of data has been requested. A force sync will not occur if the user is new.");
            Store.Save(ReadKey, true);
            Store.Save(ForceSyncKey, true);
        }
        if (isDeferred) _currentBatchCount++;
        else CurrentBatchCount++;
    }

    // Queues what an earlier run could not send.
    void RequeueUnsent()
    {
        foreach (var table in Tables)
            foreach (var it in table.SaveKeys)
            {
                if (Store.Load(it.KeyName + IsSentSuffix, true)) continue;
                it.ForceSend = true;
                AddUpdateRequest(it.KeyName, it.Value, table.TableName, it);
            }
    }

    void SendChangedValues()
    {
        if (!_isUserValidated)
        {
            if (_keysToSend.Count > 0) ValidateUser(SendChangedValues, null);
            return;
        }
        // Before the first merge, a local value would overwrite what was earned on another device.
        if (_readingData || !_isInternetReachable || merge != null && !IsReadComplete)
        {
            Devorel.Log(DebugTag, "-CloudSaving- Attempted to send changed values but send was cancelled. Details: "
                + (_readingData ? "A read is in progress. " : "") + (_isInternetReachable ? "" : "Internet is unreachable. ")
                + (IsReadComplete ? "" : "The server's values are still to come."));
            return;
        }
        if (_sentKeys.Count > 0) return;                                                  // a newer value must not arrive before an older one
        TableKey[] sending = [.. _keysToSend];
        _keysToSend.Clear();
        _currentBatchCount = 0;
        foreach (var table in sending)
        {
            _sentKeys.Add(table);
            foreach (var it in table.SaveKeys)
                foreach (var local in Tables)
                    if (local.TableName == table.TableName && local.GetKeyValue(it.KeyName) is { } record) record.ForceSend = false;
            UpdateLocalTable(table);
            if (merge == null || !table.SaveKeys.Exists(IsMergedKey)) Send(table);
            else CloudRequest.Read(_configuration!.TargetUrl, PublicId, table, remoteTable =>
            {
                foreach (var it in remoteTable.SaveKeys)
                    if (IsMergedKey(it) && table.GetKeyValue(it.KeyName) is { } outgoing && TryCompleteRecord(table.TableName, it))
                        outgoing.Value = merge(it, outgoing.Text);
                Send(table);
            }, UpdateError);
        }
    }

    bool IsMergedKey(KeyValue it) => _cloudKeys!.MergedKeys.Contains(it.KeyName);

    void Send(TableKey table)
    {
        _logger.Log($"Sending cloud save data to server. Data is: {table}");
        CloudRequest.Update(_configuration!.TargetUrl, PublicId, PrivateId, _configuration.AccountTable, table, _ => UpdateSuccess(table), UpdateError);
    }

    // Marked as sent only now: if the game ends while a value is in transit, the next run sends it again.
    void UpdateSuccess(TableKey sent)
    {
        _sentKeys.Remove(sent);
        foreach (var it in sent.SaveKeys)
            if (Queued(sent.TableName)?.ContainsKey(it.KeyName) != true) Store.Save(it.KeyName + IsSentSuffix, true);
        _logger.Log($"Cloud save data successfully sent to server. Data sent was: {sent}");
        CurrentBatchCount = _currentBatchCount;                                           // enough changes may have accumulated
    }

    void UpdateError(CloudRequestError error)
    {
        var table = error.TableKeyUsed;
        if (table == null) return;
        _sentKeys.Remove(table);
        if (error.Result is WebResult.HttpError or WebResult.BadData)
        {
            if (error.ResponseCode is >= 500 and <= 599)
            {
                SendLocalDataNextTime();
                LogHttpError(error.ResponseCode, "update");
                return;                                                                   // the next start sends them again
            }
            if (error.ResponseCode > 599) return;
            if (IsTooLarge(error.ResponseCode))
            {
                Devorel.LogError(DebugTag, "-CloudSaving- Update error. URI/Payload too long/large.");
                LogHttpError(error.ResponseCode, "update");
            }
        }
        else if (error.Result != WebResult.NoConnection) return;
        // a change made since then is newer than the refused one
        foreach (var it in table.SaveKeys)
            if (Queued(table.TableName)?.ContainsKey(it.KeyName) != true) AddUpdateRequest(it.KeyName, it.Value, table.TableName, it, isDeferred: true);
    }

    KeyValue AddWildcardKey(string tableName, string key, KeyValue pattern, object? value)
    {
        KeyValue record = new(key, pattern.Type, value, pattern.IsEncrypted,
            forceSend: false, pattern.CancelRead, undeclared: true, isWildcard: false, canBeUploaded: true);
        foreach (var table in Tables)
            if (table.TableName == tableName && !table.ContainsKey(key)) table.SaveKeys.Add(record);
        RecordWildcardKey(tableName, key);
        return record;
    }

    // "Horses*LILY_LEVEL~MINT_LEVEL|Rooms*..."
    static void RecordWildcardKey(string tableName, string key)
    {
        List<string> entries = [.. Store.Load(WildcardListKey, "").Split(EntrySeparator, StringSplitOptions.RemoveEmptyEntries)];
        int index = entries.FindIndex(it => it.Split(TableSeparator) is [var table, _] && table == tableName);
        if (index < 0) entries.Add(tableName + TableSeparator + key);
        else if (entries[index].Split(TableSeparator)[1].Split(KeySeparator).Contains(key)) return;
        else entries[index] += KeySeparator + key;
        Store.Save(WildcardListKey, string.Join(EntrySeparator, entries));
    }

    void AddKnownWildcardKeys()
    {
        foreach (string entry in Store.Load(WildcardListKey, "").Split(EntrySeparator))
        {
            if (entry.Split(TableSeparator) is not [var tableName, var keys]) continue;
            foreach (var table in Tables)
            {
                if (table.TableName != tableName) continue;
                foreach (string key in keys.Split(KeySeparator))
                    if (!table.ContainsKey(key) && table.GetWildcardKeyValue(key) is { } pattern)
                        table.SaveKeys.Add(new(key, pattern.Type, pattern.Value, pattern.IsEncrypted,
                            forceSend: false, pattern.CancelRead, undeclared: false, isWildcard: false, canBeUploaded: true));
            }
        }
        // saved before a pattern covered them: the server has never seen them
        foreach (string key in Store.EncryptedKeys)
            foreach (var table in Tables)
            {
                if (table.ContainsKey(key) || table.GetWildcardKeyValue(key) is not { } pattern) continue;
                AddWildcardKey(table.TableName, key, pattern, null);
                Store.Save(key + IsSentSuffix, false);
            }
    }
}
