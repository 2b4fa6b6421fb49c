using System.Collections;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Engine;
using Vorel.ABTesting;
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Core;
using Vorel.Hardware.Services;
using Vorel.Json;

namespace Velmora.Tests.Framework.Core;

/// Configurations are available from the built-in files at once, and later from a signed response of the data server.
public sealed class DataServerTests : IDisposable
{
    /// Returns the content of each requested key that it knows, signed with its private key.
    sealed class Server : IDisposable
    {
        readonly LocalServer web;
        readonly RSA key = RSA.Create(2048);
        public readonly Dictionary<string, string> Content = [];
        public readonly List<List<string>> RequestedKeys = [];
        public readonly List<string> Queries = [];
        public Func<string, string> Corrupt = payload => payload;
        public string Location = "{\"country_iso_code\":\"FR\", \"subdivision_1_name\":\"Bretagne\"}";
        public string? FixedResponse;
        public string Address => web.Address;
        public string PublicKey => key.ToXmlString(false);

        public Server() => web = new(context => LocalServer.Respond(context, Respond(context.Request)));

        string Respond(HttpListenerRequest request)
        {
            if (FixedResponse != null) return FixedResponse;
            List<string> keys = [.. ((ArrayList)VorelJson.JSONDecode(request.QueryString["s"]!)!).Cast<string>()];
            lock (RequestedKeys)
            {
                RequestedKeys.Add(keys);
                Queries.Add(request.Url!.Query);
            }
            var response = new JsonTable { ["IPLocationInfo"] = VorelJson.JSONDecode(Location),
                ["query"] = new JsonTable { ["s"] = keys.Select(it => it.Split(':')[0]).ToList() } };
            foreach (string[] it in keys.Select(it => it.Split(':')))
            {
                if (!Content.TryGetValue(it[0], out string? json)) response[it[0]] = new JsonTable { ["error"] = "unknown key" };
                else if (it.Length > 1 && json.Contains($"\":hash\":\"{it[1]}\"")) response[it[0]] = ":hash:same";
                else
                    response[it[0]] =
                        Corrupt(json + "\0"
                            + Convert.ToBase64String(key.SignData(Encoding.ASCII.GetBytes(json), HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1)));
            }
            return response.ToJson();
        }

        public void Dispose() => web.Dispose();
    }

    sealed class Lamps : FilterableConfiguration
    {
        public int Speed = 1, Reads;
        public DataServerRequest? Error;
        public override string Key => "Lamps";
        public override void LoadFromJsonFile(JsonFile file) => (Speed, Reads) = (file.GetIntValue("Speed", 1), Reads + 1);
        public override void OnServerResponseError(DataServerRequest request)
        {
            Error = request;
            base.OnServerResponseError(request);
        }
    }

    sealed class BuiltIn : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset("Configs/Lamps", () => new TextAsset("{\"Speed\":2}"));
    }

    readonly Server server = new();
    readonly string folder = Directory.CreateTempSubdirectory("server").FullName;

    public void Dispose()
    {
        server.Dispose();
        Directory.Delete(folder, true);
    }

    Headless Start(bool isOffline = false)
    {
        var game = Headless.Start(o => (o.SaveFolder, o.Stage) = (folder, [new BuiltIn()]));
        Vorel.Saving.SaveManager.PrewarmInstance();
        CoreServices.Set<IHardwareService>(new FakeDisk());
        DataServerClient.SetPublicKey(server.PublicKey);
        DataServerClient.IsOffline = isOffline;
        DataServerClient.ABTestingInitialized = true;
        var settings = DataAsset.Make<ConfigurationsSettings>();
        (settings._brandName, settings._appName) = ("Vel mora", "Horses");
        DataServerClient.Instance.Initialize(settings, server.Address, DataServerCallbackMode.Single);
        return game;
    }

    static Lamps Load(out List<int> updates)
    {
        var lamps = DynamicConfiguration.Create<Lamps>();
        var speeds = updates = [];
        lamps.Updated += _ => speeds.Add(lamps.Speed);
        lamps.Load();
        return lamps;
    }

    [Fact]
    public void Offline_the_built_in_file_is_loaded_synchronously()
    {
        using var game = Start(isOffline: true);
        var lamps = Load(out var updates);
        Assert.Equal([2], updates);
        Assert.True(lamps.DidReceiveDataFromServer);
        game.Seconds(3);
        Assert.Empty(server.RequestedKeys);
    }

    [Fact]
    public void A_signed_response_replaces_the_built_in_values_and_is_cached()
    {
        server.Content["Lamps"] = "{\"Speed\":7, \":hash\":\"abc\"}";
        using (var game = Start())
        {
            Load(out var updates);
            Assert.Equal([2], updates);
            game.Until(() => updates.Count == 2);
            Assert.Equal([2, 7], updates);
            Assert.Equal(("FR", "Bretagne"), (DataServerClient.ClientCountryCode, DataServerClient.ClientRegionCode));
            Assert.StartsWith("?v=1.0.0&b=Vel%20mora&a=Horses&p=GooglePlay&s=", server.Queries[0]);
        }
        using (var game = Start())
        {
            var lamps = Load(out var updates);
            game.Until(() => lamps.DidReceiveDataFromServer);
            Assert.Equal([7], updates);
            Assert.Contains("Lamps:abc", server.RequestedKeys[^1]);
        }
        // A cached copy that was edited by hand is ignored.
        string copy = Directory.EnumerateFiles(folder, "Lamps.json", SearchOption.AllDirectories).Single();
        File.WriteAllText(copy, File.ReadAllText(copy).Replace("7", "9"));
        using (Start())
        {
            Load(out var updates);
            Assert.Equal([2], updates);
        }
    }

    [Theory]
    [InlineData("tampered", DataServerRequestError.VerificationError, "DataServerClient: Could not verify data for Key: Lamps")]
    [InlineData("unsigned", DataServerRequestError.VerificationError, "DataServerClient: Could not verify data for Key: Lamps")]
    [InlineData("unknown", DataServerRequestError.Invalid, "unknown key")]
    [InlineData("broken", DataServerRequestError.ServerError, "DataServerClient: Invalid data received from server")]
    [InlineData("{}", DataServerRequestError.ServerError, "DataServerClient: Invalid data received from server")]
    [InlineData("{\"query\":-}", DataServerRequestError.ServerError, "DataServerClient: Invalid data received from server")]
    [InlineData("endless brackets", DataServerRequestError.ServerError, "DataServerClient: Invalid data received from server")]
    [InlineData("gone", DataServerRequestError.ServerError, "DataServerClient: Received error response from Data Server: ")]
    public void Any_other_response_changes_nothing_and_is_reported(string fault, DataServerRequestError error, string message)
    {
        server.Content["Lamps"] = "{\"Speed\":7}";
        if (fault == "tampered") server.Corrupt = payload => payload.Replace("7", "8");
        if (fault == "unsigned") server.Corrupt = payload => payload.Split('\0')[0];
        if (fault == "unknown") server.Content.Clear();
        if (fault == "broken") server.FixedResponse = "<html>";
        if (fault[0] == '{') server.FixedResponse = fault;
        if (fault == "endless brackets") server.FixedResponse = new string('[', 100_000);
        if (fault == "gone") server.Dispose();
        using var game = Start();
        var lamps = Load(out var updates);
        game.Until(() => lamps.Error != null, 30);
        Assert.Equal(error, lamps.Error!.ErrorType);
        Assert.StartsWith(message, lamps.Error.ErrorMessage);
        Assert.Equal([2], updates);
    }

    [Fact]
    public void The_players_country_cannot_lead_out_of_the_cache()
    {
        server.Content["Lamps"] = "{\"Speed\":7}";
        server.Location = "{\"country_iso_code\":\"../../..\", \"subdivision_1_name\":\"/tmp\"}";
        using var game = Start();
        var lamps = Load(out _);
        game.Until(() => lamps.DidReceiveDataFromServer);
        string path = DataServerClient.Cache.GetFilePath("Lamps")!;
        Assert.DoesNotContain("..", path);
        Assert.StartsWith(DataServerClient.CachePath, path);
        Assert.True(File.Exists(path));
    }

    [Fact]
    public void Failed_requests_are_reported_and_retried_when_the_internet_returns()
    {
        server.Content["Lamps"] = "{\"Speed\":7}";
        using var game = Headless.Start(o => (o.SaveFolder, o.Stage) = (folder, [new BuiltIn()]));
        Web.IsReachable = false;
        Vorel.Networking.VorelInternetReachability.PrewarmInstance();
        DataServerClient.SetPublicKey(server.PublicKey);
        DataServerClient.ABTestingInitialized = true;
        DataServerClient.Instance.Initialize(DataAsset.Make<ConfigurationsSettings>(), server.Address, DataServerCallbackMode.Single);
        game.Frame(2);
        Web.IsReachable = true;
        game.Frame();
        Web.IsReachable = false;
        game.Frame();

        var lamps = Load(out var updates);
        game.Until(() => lamps.Error != null);
        Assert.Equal(DataServerRequestError.NoInternet, lamps.Error!.ErrorType);
        Web.IsReachable = true;
        game.Until(() => updates.Count == 2);
        Assert.Equal(7, lamps.Speed);
    }

    [Fact]
    public void The_server_sorts_players_into_groups()
    {
        server.Content["ABTest"] =
            "{\"UserGroups\":[{\"Name\":\"Fast\",\"Variant\":\"B\",\"Configs\":[\"Lamps\"]}, {\"Name\":\"Empty\",\"Variant\":\"A\",\"Configs\":[]}], \"IsUserEligible\":true}";
        using (var game = Start())
        {
            ABTest.Initialize();
            Assert.Contains("\"UserGroups\":[]", ABTest.ParameterJsonContent(false, false));
            game.Until(() => ABTest.Configuration!.UserGroups.Count > 0);
            Assert.Equal("Fast", Assert.Single(ABTest.Configuration!.UserGroups).Name);
            Assert.True(ABTest.Configuration.DetailsUpdatedEventRequired);
            Assert.Equal("abTest", Vorel.Analytics.Services.TelemetryServiceManager.UserProperties["CONFIG_LAMPS"]);
            Assert.Contains("&ab=%7B%22StoreLocation%22", server.Queries[0]);
            Vorel.Saving.SaveManager.Instance.Save();
        }
        using (Start())
        {
            ABTest.Initialize();
            Assert.Equal((true, true), (ABTest.Configuration!.IsUserNew, ABTest.Configuration.IsUserEligible));
            Assert.Contains("\"Configs\":[\"Lamps\"]", ABTest.ParameterJsonContent(false, false));
        }
    }
}
