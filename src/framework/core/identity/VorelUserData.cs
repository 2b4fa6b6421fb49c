using Vorel.Debugging;

namespace Vorel.UserData;

/// <summary>The private id: created once per installation, identifies the player to the publisher's services.</summary>
public class VorelUserData : LoadUserData<VorelUserData>
{
    public const string DebugTag = "VorelUserData";
    public const string PrivateIdKey = "VOREL_UNIQUE_USER_ID";

    string _privateId = "";
    bool _newPrivateId;

    public string PrivateId => _privateId;

    /// <summary>True if created in this run.</summary>
    public bool NewPrivateId => _newPrivateId;

    protected override void LoadData()
    {
        if (_privateId.Length > 0) return;
        LegacyDataConverter.ConvertOldUserIdToNewFormat();
        LoadString(PrivateIdKey, OnPrivateIdLoaded);
    }

    public void OnPrivateIdLoaded(string privateId)
    {
        _privateId = privateId;
        if (privateId.Length > 0)
        {
            Devorel.Log(DebugTag, "Loaded Private ID: " + privateId);
            return;
        }
        _newPrivateId = true;
        _privateId = Guid.NewGuid().ToString();
        UserDataManager.SaveString(PrivateIdKey, _privateId);
        Devorel.Log(DebugTag, "Created new Private ID: " + _privateId);
    }

    public void RemovePrivateId() => UserDataManager.Remove(PrivateIdKey);
}
