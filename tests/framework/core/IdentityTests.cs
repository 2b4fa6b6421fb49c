using Engine;
using Vorel.Saving;
using Vorel.UserData;

namespace Velmora.Tests.Framework.Core;

/// A player keeps one id from the first run on, wherever earlier versions stored it.
public sealed class IdentityTests : IDisposable
{
    const string LegacyId = "0a1b2c3d-0000-4000-8000-000000000001", Key = "VOREL_UNIQUE_USER_ID";
    readonly string folder = Directory.CreateTempSubdirectory("identity").FullName;
    public void Dispose() => Directory.Delete(folder, true);
    Headless Start() => Headless.Start(o => o.SaveFolder = folder);

    [Fact]
    public void An_id_is_made_once()
    {
        string id;
        using (Start())
        {
            id = VorelUserData.Instance.PrivateId;
            Assert.Matches("^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$", id);
            Assert.True(VorelUserData.Instance.NewPrivateId);
            bool isCalled = false;
            VorelUserData.Instance.LoadData(() => isCalled = true);
            Assert.True(isCalled);
        }
        using (Start()) Assert.Equal((id, false), (VorelUserData.Instance.PrivateId, VorelUserData.Instance.NewPrivateId));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_id_of_an_earlier_version_is_migrated(bool isSecure)
    {
        using var game = Start();
        var store = SaveManager.Instance;
        if (isSecure) store.AddEncryptedKey(Key);
        if (isSecure) store.Save(Key, LegacyId);
        else store.Save("VorelNetwork", $"{{\"VorelID\":\"{LegacyId}\", \"Visits\":3}}");
        Assert.Equal(LegacyId, VorelUserData.Instance.PrivateId);
        Assert.Equal((LegacyId, false), (store.Load(Key, ""), store.ContainsEncryptedKey(Key)));
        if (!isSecure) Assert.Equal("{\"Visits\":3}", store.Load("VorelNetwork", ""));
    }

    [Fact]
    public void The_self_test_of_the_legacy_data_passes()
    {
        using var game = Start();
        var check = new Node("Check").Add<LegacyDataUnitTest>();
        Assert.True(check.ConvertEncryptedKey());
        Assert.True(check.ConvertNetworkTable());
        Assert.Equal(LegacyDataUnitTest.Placeholder, SaveManager.Instance.Load(Key, ""));
        check.RemovePrivateId();
        Assert.False(SaveManager.Instance.ContainsKey(Key));
    }

    [Theory]
    [InlineData("{\"VorelID\":null}")]
    [InlineData("{\"VorelID\":-")]
    [InlineData("nonsense")]
    public void Corrupt_data_of_earlier_versions_does_not_lose_the_id(string json)
    {
        using var game = Start();
        SaveManager.Instance.Save("VorelNetwork", json);
        SaveManager.Instance.Save(Key, LegacyId);
        Assert.Equal(LegacyId, VorelUserData.Instance.PrivateId);
    }

    [Fact]
    public void The_lists_for_the_backup_follow_every_change()
    {
        using var game = Start();
        var store = SaveManager.Instance;
        const string kept = "PersistentDataAndroidBackupKeys", removed = "PersistentDataAndroidBackupRemovedKeys";
        UserDataManager.SaveString("album", "a");
        UserDataManager.SaveString("al", "b");
        Assert.Equal("album,al", store.Load(kept, ""));
        UserDataManager.Remove("album");
        Assert.Equal(("al", "album"), (store.Load(kept, ""), store.Load(removed, "")));
        UserDataManager.SaveString("album", "c");
        Assert.Equal(("al,album", ""), (store.Load(kept, ""), store.Load(removed, "")));
    }
}
