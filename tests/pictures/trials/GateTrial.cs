using Engine;
using Velmora.Stage;
using Vorel.AgeGates;
using Vorel.Flow;
using Vorel.Legal.Initialization;
using Vorel.Ratings;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.UI;
using Vorel.UI.Views;

namespace Velmora.Tests.Pictures;

/// <summary>One button for each question of the parental gate.</summary>
sealed class GateTrial : StageModule
{
    const string Document = """
        <flow>
          <action key="CLOSE"/>
          <action key="GO_TO_DIALOG_PROMPT" view="DIALOG_PROMPT" popup="true" overlay="false"/>
          <action key="GO_TO_AGE_GATE" view="AGE_GATE" popup="true"/>
          <action key="GO_TO_MAIN_MENU" view="GATE_HOME" unstackAllPopup="true"/>
          <action key="GO_TO_SETTINGS" view="SETTINGS" unstackAllPopup="true"/>
          <action key="GO_TO_LEGAL" view="LEGAL" unstackAllPopup="true"/>
          <view key="GATE_HOME" name="GateHome"/>
          <view key="SETTINGS" name="Settings" defaultAction="GO_TO_MAIN_MENU"/>
          <view key="LEGAL" name="Legal">
            <parameter key="NEXT_ACTION" type="string">GO_TO_MAIN_MENU</parameter>
            <action key="GO_TO_LEGAL_PROMPT" view="LEGAL_PROMPT" popup="true" overlay="false"/>
          </view>
          <view key="LEGAL_PROMPT" name="LegalPrompt">
            <action key="CLOSE_LEGAL_PROMPT"/>
          </view>
          <view key="DIALOG_PROMPT" name="DialogPrompt" defaultAction="CLOSE"/>
          <view key="AGE_GATE" name="AgeGate" defaultAction="CLOSE">
            <action key="SUCCESS"/>
          </view>
        </flow>
        """;

    public override void Register(AssetRegistry registry)
    {
        registry.AddAsset("XML/GateTrial", () => new TextAsset(Document));
        registry.AddScene("GateTrial", () =>
        {
            var start = new Node("GateTrial").Add<TrialStart>();
            start.Document = "XML/GateTrial";
            start.First = "GATE_HOME";
        });
        registry.AddScene("GateHome", () =>
        {
            var root = new Node("GateHome");
            var canvas = CanvasUi.AddCanvas(root.Add<GateHome>());
            CanvasUi.Image(canvas, "Ground", "", color: 0x8FBF86).Node.Rect!.Fill();
            CanvasUi.Label(canvas, "Verdict", "Which question?", 0, 320, 800, 60, 26);
            var types = Enum.GetValues<AgeGateChallengeType>();
            for (int i = 0; i < types.Length; i++)
                CanvasUi.Button(canvas, types[i].ToString(), types[i].ToString(), (i % 3 - 1) * 320, 200 - i / 3 * 110, 300);
            string[] others = ["Settings", "Rating", "Legal"];
            for (int i = 0; i < others.Length; i++) CanvasUi.Button(canvas, others[i], others[i], (i - 1) * 320, -280, 300, isStrong: true);
            CanvasUi.Finish(root);
        });
    }
}

sealed class GateHome : VUIView
{
    protected override void OnCreated()
    {
        base.OnCreated();
        if (SettingsInitializer.Configuration is not { Exists: true })
        {
            DataAsset.Make<SettingsInitializer>().InitializeModule();
            DataAsset.Make<LegalInitializer>().InitializeModule();
        }
        SettingsConfiguration.ResetHandler ??= new(() => Log.Info("Everything would start anew"));
        foreach (var button in Node.FindAll<VUIButton>()) button.Released += _ => Go(button.Name);
    }

    void Go(string buttonName)
    {
        if (buttonName == "Settings") FlowManager.Instance.TriggerAction("GO_TO_SETTINGS");
        else if (buttonName == "Legal") FlowManager.Instance.TriggerAction("GO_TO_LEGAL");
        else if (buttonName == "Rating") RateThisAppManager.Instance.TriggerRateThisApp();
        else Ask(Enum.Parse<AgeGateChallengeType>(buttonName));
    }

    void Ask(AgeGateChallengeType type)
    {
        AgeGateBuilder gate = new() { ChallengeType = type };
        gate.ChallengeParameters["APP_NAME"] = "the stars";
        gate.ChallengeParameters["IMAGE_SHAPE_GATE"] = Resources.Load<Texture>("Sprites/ExitGate/Star");
        gate.Closed += result => Node.Find<VUIText>()!.Value = $"{type}: {result}";
        gate.ShowAgeGate();
    }
}
