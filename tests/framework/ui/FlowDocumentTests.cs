using Engine;
using Vorel.Flow;

namespace Velmora.Tests.Framework.Ui;

public class FlowDocumentTests
{
    sealed class Documents(params string[] texts) : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddScene("Initialization", () => { });
            for (int i = 0; i < texts.Length; i++)
            {
                string text = texts[i];
                registry.AddAsset($"Document{i}", () => new TextAsset(text));
            }
        }
    }

    static Headless Start(params string[] texts) => Headless.Start(options => options.Stage = [new Documents(texts)]);

    [Fact]
    public void A_view_inherits_what_it_does_not_define()
    {
        using var game = Start("""
            <flow>
              <view key="LATE" base="EARLY"><action key="GO" view="OWN"/><parameter key="SIZE" type="float">1.5</parameter></view>
              <view key="EARLY" name="Scene" defaultAction="CLOSE" exitsOnBack="true" overlayOffset="3">
                <action key="GO" view="BASE"/><action key="STAY"/>
                <parameter key="SIZE" type="int">7</parameter><parameter key="ODD" type="sort">x</parameter>
              </view>
              <view key="A" base="B"/><view key="B" base="A"/>
              <view key="LOUD" exitsOnBack="True"><action key="POP" popup="True"/></view>
            </flow>
            """);
        var views = FlowManager.Load("Document0").Views;
        Assert.Single(game.Errors);
        Assert.Equal(["EARLY", "LOUD", "LATE"], views.Keys);

        var late = views["LATE"];
        Assert.Equal(("Scene", "Scene", "CLOSE", true, 1f), (late.Name, late.ContextName, late.DefaultAction, late.ExitsOnBack, late.OverlayOffset));
        Assert.Equal(("OWN", "STAY"), (late.GetAction("GO")!.View, late.GetAction("STAY")!.GetParameter("ACTION")));
        Assert.Equal(1.5f, late.GetParameter("SIZE"));
        Assert.True(late.Parameters.ContainsKey("ODD") && late.GetParameter("ODD") == null);
        Assert.Equal((false, true), (views["LOUD"].ExitsOnBack, views["LOUD"].GetAction("POP")!.Popup));
    }

    [Theory]
    [InlineData("<flow><view key='A'><parameter key='N' type='int'>many</parameter></view></flow>")]
    [InlineData("<flow><view key='A'/><action view='A'/></flow>")]
    [InlineData("<flow><view name='A'/></flow>")]
    [InlineData("<flow><action key='A' popup='perhaps'/></flow>")]
    [InlineData("<flow><view key='A'/>")]
    public void An_invalid_document_is_ignored_completely(string text)
    {
        using var game = Start(text);
        var (views, actions) = FlowManager.Load("Document0");
        Assert.Equal((0, 0), (views.Count, actions.Count));
        Assert.Empty(FlowManager.Load("Missing").Views);
    }

    [Fact]
    public void Dangling_references_are_logged()
    {
        using var game = Start("<flow><view key='A' name='Nowhere' defaultAction='BACK'><action key='GO' view='B'/></view></flow>");
        List<string> messages = [];
        void RecordMessage(string level, string text) => messages.Add(text);
        Log.Written += RecordMessage;
        FlowManager.Load("Document0");
        Log.Written -= RecordMessage;
        Assert.Collection(messages, it => Assert.Contains("\"Nowhere\"", it), it => Assert.Contains("BACK", it), it => Assert.Contains("GO leads to B", it));
    }

    [Fact]
    public void All_references_in_the_games_document_are_valid()
    {
        using var game = Headless.Start();
        var (views, actions) = FlowManager.Load("XML/Flow");
        Assert.NotEmpty(views);
        foreach (var action in actions.Values.Concat(views.Values.SelectMany(view => view.Actions.Values)))
            Assert.True(string.IsNullOrEmpty(action.View) || views.ContainsKey(action.View), $"{action.Key} leads to {action.View}");
        foreach (var view in views.Values)
            Assert.True(view.DefaultAction == null || view.GetAction(view.DefaultAction) != null || actions.ContainsKey(view.DefaultAction),
                $"{view.Key}: {view.DefaultAction}");
    }
}
