using Vorel.Debugging;

namespace Vorel.UserData;

/// <summary>The public id, which the account server assigns once it knows the private one.</summary>
public class CloudUserData : LoadUserData<CloudUserData>
{
    const string DebugTag = "CloudSaving";
    const string PublicIdKey = "CloudSaveId";

    string _publicId = "";
    public string PublicId => _publicId;

    protected override void LoadData()
    {
        if (_publicId.Length == 0) LoadString(PublicIdKey, OnPublicIdLoaded);
    }

    public void OnPublicIdLoaded(string publicId)
    {
        _publicId = publicId;
        Devorel.Log(DebugTag, publicId.Length == 0
            ? "-CloudSaving- No Public ID was located in User Data."
            : "-CloudSaving- Loaded Public ID: " + publicId);
    }

    public void SavePublicId(string value)
    {
        _publicId = value;
        UserDataManager.SaveString(PublicIdKey, value);
    }
}
