using Engine;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Saving;
using Vorel.Saving.Cloud;
using Vorel.UserData;

namespace Velmora.Tests.Framework.Core;

/// Saved values that follow the player between machines, through a small account server.
public sealed class CloudTests : StageModule, IDisposable
{
    readonly FakeAccountServer accounts = new();
    readonly List<string> folders = [];
    string enabled = "true";

    public override void Register(AssetRegistry registry)
    {
        registry.AddAsset("Configs/CloudSaving",
            () => new TextAsset($$"""{"Enabled":{{enabled}},"DistributeNewIDs":true,"BatchTime":2,"Url":"{{accounts.Address}}live/login"}"""));
        registry.AddAsset("CloudSaving/CloudSaveKeys", () =>
        {
            var keys = DataAsset.Make<CloudKeys>();
            keys.Keys = [new() { TableName = "Stable", SaveKeys = [
                new() { KeyName = "EMBERS" }, new() { KeyName = "NAME", Type = "STRING" }, new() { KeyName = "SPEED", Type = "FLOAT" },
                new() { KeyName = "A" }, new() { KeyName = "B" }, new() { KeyName = "HORSE_*", IsWildcard = true }] }];
            return keys;
        });
    }

    public void Dispose()
    {
        accounts.Dispose();
        foreach (string folder in folders) Directory.Delete(folder, true);
    }

    string CreateMachineFolder()
    {
        folders.Add(Directory.CreateTempSubdirectory("machine").FullName);
        return folders[^1];
    }

    Headless Start(string folder, string publicId = "")
    {
        var game = Headless.Start(options => (options.SaveFolder, options.Stage) = (folder, [this]));
        SaveManager.PrewarmInstance();
        DataServerClient.IsOffline = true;                                                // the built-in configuration counts as the server's response
        UserDataManager.SaveString(VorelUserData.PrivateIdKey, "Ada");
        if (publicId != "") UserDataManager.SaveString("CloudSaveId", publicId);
        Store.Save("com.vorel.saving.cloud.CloudSavingActive", true);
        game.Frame(2);
        return game;
    }

    static SaveManager Store => SaveManager.Instance;

    static CloudSaving Open()
    {
        var saving = new CloudSaving();
        saving.Initialize(() => CoreServices.Set<ICloudSaving>(saving), () => Assert.Fail("no keys"));
        return saving;
    }

    [Fact]
    public void Values_travel_to_another_machine_where_newer_changes_win()
    {
        using (var game = Start(CreateMachineFolder()))
        {
            Store.Save("EMBERS", 120);
            Store.Save("NAME", "Żółw & \"Ross\"");
            Store.Save("SPEED", 1.5f);
            var saving = Open();
            game.Until(() => accounts.Records.Count >= 3, 60);
            Assert.True(saving.IsUserValidated);
            Store.Save("HORSE_LILY", 4);
            game.Until(() => accounts.Records.ContainsKey("HORSE_LILY"), 60);
            Assert.Null(accounts.Records["NAME"]["Text"]);                                // a helper of the class, not part of the wire format
        }
        accounts.Records["HORSE_LILY"]["Type"] = "UNKNOWN";                               // the game knows the type better
        accounts.TakeRequests();
        using (var game = Start(CreateMachineFolder(), publicId: "player0"))
        {
            bool isRead = false;
            var saving = Open();
            saving.ReadComplete += () => isRead = true;
            game.Until(() => isRead, 60);
            Assert.Equal((120, 4, 1.5f, "Żółw & \"Ross\""),
                (Store.Load("EMBERS", 0), Store.Load("HORSE_LILY", 0), Store.Load("SPEED", 0f), Store.Load("NAME", "")));
            Assert.StartsWith("validate read()", accounts.TakeRequests());
            isRead = false;
            saving.ReadComplete += () => isRead = true;
            Assert.True(isRead);                                                          // late subscribers are notified at once
        }
    }

    [Fact]
    public void Five_changes_are_sent_at_once_and_a_reverted_change_is_not_sent()
    {
        using var game = Start(CreateMachineFolder());
        var saving = Open();
        game.Until(() => saving.IsUserValidated, 60);
        game.Seconds(2.1f);
        accounts.TakeRequests();
        foreach (string key in (string[])["EMBERS", "A", "B", "HORSE_1"]) Store.Save(key, 7);
        Store.Save("SOMETHING_ELSE", 7);
        Store.Save("A", 8);
        Assert.Equal(4, saving.CurrentBatchCount);
        game.Seconds(1);
        Assert.Equal("", accounts.TakeRequests());
        Store.Save("NAME", "Rosi");
        game.Until(() => accounts.Requests.Count > 0, 60);
        Assert.Equal("update(EMBERS,A,B,HORSE_1,NAME)", accounts.TakeRequests());

        game.Until(() => Store.Load("AIsSent", false), 60);                               // only what has arrived counts as sent
        Store.Save("A", 9);
        Store.Save("A", 8);
        Assert.Equal(0, saving.CurrentBatchCount);
        Assert.True(Store.Load("AIsSent", false));
        Store.Save("A", 10);
        game.Until(() => accounts.Requests.Count > 0, 60);
        Assert.Equal("update(A)", accounts.TakeRequests());
    }

    [Theory]
    [InlineData("no network")]
    [InlineData("switched off")]
    [InlineData("server error")]
    public void What_could_not_be_sent_waits_for_the_next_start(string cause)
    {
        string machine = CreateMachineFolder();
        enabled = cause == "switched off" ? "false" : "true";
        accounts.StatusCode = cause == "server error" ? 503 : 200;
        using (var game = Start(machine))
        {
            if (cause == "no network") Web.IsReachable = false;
            game.Frame(2);
            Open();
            Store.Save("EMBERS", 33);
            if (cause == "server error") game.Until(() => Store.Load("SendLocalCloudDataOnLaunch", false), 60);
            else game.Seconds(10);
            Assert.Empty(accounts.Records);
            Assert.Equal(33, Store.Load("EMBERS", 0));
        }
        (enabled, accounts.StatusCode) = ("true", 200);
        using (var game = Start(machine))
        {
            Open();
            game.Until(() => accounts.Records.ContainsKey("EMBERS"), 60);
            Assert.Equal("33", (string?)accounts.Records["EMBERS"]["Value"]);
        }
    }

    [Fact]
    public void The_queue_is_sent_as_soon_as_the_network_returns()
    {
        using var game = Start(CreateMachineFolder());
        var saving = Open();
        game.Until(() => saving.IsUserValidated, 60);
        game.Seconds(2.1f);
        Web.IsReachable = false;
        game.Frame(2);
        Store.Save("EMBERS", 5);
        game.Seconds(5);
        Assert.False(accounts.Records.ContainsKey("EMBERS"));
        Web.IsReachable = true;
        game.Until(() => accounts.Records.ContainsKey("EMBERS"), 60);
        Assert.Equal("5", (string?)accounts.Records["EMBERS"]["Value"]);
    }

    [Fact]
    public void An_unknown_player_is_validated_only_once()
    {
        using var game = Start(CreateMachineFolder(), publicId: "stranger");
        accounts.PublicIds["Ada"] = "";
        var saving = Open();
        List<bool> results = [];
        saving.ValidateUser(results.Add);
        game.Until(() => results.Count > 0, 60);
        saving.ValidateUser(results.Add);
        Assert.Equal([false, false], results);
        Assert.Equal("validate", accounts.TakeRequests());
    }

    [Theory]
    [InlineData("<html>Who are you?</html>")]
    [InlineData("null")]
    public void Invalid_responses_are_not_taken_for_an_id(string response)
    {
        accounts.PublicIds["Ada"] = response;
        using var game = Start(CreateMachineFolder());
        var saving = Open();
        game.Until(() => game.Errors.Count > 0, 60);
        Assert.Equal((false, ""), (saving.IsUserValidated, CloudUserData.Instance.PublicId));
        accounts.PublicIds["Ada"] = "player7";                                            // now the account server itself responds
        game.Until(() => saving.IsUserValidated, 60);
        Assert.Equal("player7", CloudUserData.Instance.PublicId);
    }

    [Theory]
    [InlineData("http://accounts.invalid/live/login", "must use https")]
    [InlineData("", "must use https")]
    public void Ids_are_never_sent_unencrypted(string address, string message)
    {
        using var game = Start(CreateMachineFolder());
        CloudRequestError? error = null;
        CloudRequest.Validate(address, "me", "secret", "Accounts", true, _ => Assert.Fail("asked"), it => error = it);
        Assert.Contains(message, error!.ErrorMessage);
        Assert.Single(game.Errors);
    }

    [Theory]
    [InlineData("*", "ANY", true)]
    [InlineData("HORSE_*", "HORSE_LILY", true)]
    [InlineData("*_LEVEL", "LILY_LEVEL", true)]
    [InlineData("A*B", "AXB", false)]
    [InlineData("HORSE", "HORSE", false)]
    public void Wildcards_match_prefixes_and_suffixes(string pattern, string key, bool matches) =>
        Assert.Equal(matches, TableKey.IsKeyWildcardValid(pattern, key));
}
