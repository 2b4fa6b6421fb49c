using System.Reflection.Metadata;
using Engine;
using Vorel.Flow;

[assembly: MetadataUpdateHandler(typeof(Velmora.App.Fresh))]

namespace Velmora.App;

/// <summary>Under ./try: as soon as code was saved, the screen on top is made anew.</summary>
static class Fresh
{
    const string Again = "AGAIN";
    static HostOptions host = new();
    static bool isLate;

    public static void Watch(HostOptions options) => host = options;

    internal static void UpdateApplication(Type[]? changed) => Messages.Post(() =>
    {
        Catalogue.Renew(host.Stage, changed ?? []);
        if (!isLate) Show();
    });

    static void Show()
    {
        if (Views.Alone is { } scene)
        {
            Scenes.LoadNow(scene, additive: false);
            return;
        }
        isLate = FlowManager.Current is { IsBusy: true };           // a screen that is just coming was made without the change
        if (isLate) Messages.Post(Show);
        if (isLate || FlowManager.Current is not { CurrentView: { Key: { } here } view } flow) return;

        // the same way as it came, a popup over what lies below
        var way = flow.Views.Values.SelectMany(it => it.Actions.Values).Concat(flow.FlowActions.Values)
            .FirstOrDefault(it => it.Key == view.FromActionKey && it.View == here);
        flow.FlowActions[Again] = new(Again, here, loading: view is GameSceneView, popup: way is { Popup: true }, reload: true, reposition: true,
            overlay: way is { Overlay: true }, unstackAllPopup: false, unstackPreviousPopup: false, queue: false);
        FlowParameters given = new(view.Given);
        given.Remove(ActionNode.ActionParam);
        given.Remove(ActionNode.FromParam);
        if (view is GameSceneView { CurrentRide: { } ride })
        {
            var next = RideDefinition.CreateRide(ride.CharacterId, ride.CharacterData, [FrameUpdateVariables.CurrentBiomeId],
                showIntroBiome: false, setFtux: false);
            next.LoopingSegments = ride.LoopingSegments;
            given[GameSceneView.PARAM_KEY_RIDE_DEFINITION] = next;
        }
        flow.TriggerAction(Again, given);
    }
}
