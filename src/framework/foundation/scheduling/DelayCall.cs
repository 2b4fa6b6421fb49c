// Delays calls by one frame or by scaled seconds.

namespace Vorel.Utilities;

public static class DelayCall
{
    public delegate void DelayedDelegate();

    public const int DefaultQueueSize = 5;
    const string TargetName = "[Non-Debug Build]";

    public struct TimeDelayedCall
    {
        public float SecondsRemaining;
        public bool IsComplete;                                                           // the slot is free again
        public int ID;
        public string? Tag;
        public string TargetName;
        public DelayedDelegate? Callback;
    }

    static readonly List<TimeDelayedCall> timed = new(DefaultQueueSize);
    static DelayedDelegate? queued, current;
    static bool isFrameBatchSubscribed, areTimedCallsSubscribed;
    static ushort lastId;

    static DelayCall() => Statics.OnReset(() =>
    {
        timed.Clear();
        queued = current = null;
        isFrameBatchSubscribed = areTimedCallsSubscribed = false;
        lastId = 0;
    });

    public static void ByOneFrame(DelayedDelegate callback)
    {
        queued += callback;
        if (isFrameBatchSubscribed) return;
        isFrameBatchSubscribed = true;
        UpdateRunner.UpdateCallback += RunFrameBatch;
    }

    public static int BySeconds(float seconds, DelayedDelegate callback, string? tag = null)
    {
        ArgumentNullException.ThrowIfNull(callback);
        lastId = lastId == ushort.MaxValue ? (ushort)1 : (ushort)(lastId + 1);
        var call = new TimeDelayedCall { SecondsRemaining = seconds, ID = lastId, Tag = tag, TargetName = TargetName, Callback = callback };
        int slot = timed.FindIndex(static free => free.IsComplete);
        if (slot >= 0) timed[slot] = call;
        else timed.Add(call);
        if (!areTimedCallsSubscribed)
        {
            areTimedCallsSubscribed = true;
            UpdateRunner.UpdateCallback += RunTimedCalls;
        }
        return call.ID;
    }

    public static bool CancelWithID(int callID)
    {
        for (int i = 0; i < timed.Count; i++)
        {
            if (timed[i].IsComplete || timed[i].ID != callID) continue;
            Complete(i);
            return true;
        }
        return false;
    }

    public static bool CancelWithTag(string? callTag)
    {
        if (string.IsNullOrEmpty(callTag)) return false;
        bool any = false;
        for (int i = 0; i < timed.Count; i++)
        {
            if (timed[i].IsComplete || timed[i].Tag != callTag) continue;
            Complete(i);
            any = true;
        }
        return any;
    }

    static void RunFrameBatch()
    {
        if (current is not null) Run(current);
        (current, queued) = (queued, null);
        if (current is not null) return;
        isFrameBatchSubscribed = false;
        UpdateRunner.UpdateCallback -= RunFrameBatch;
    }

    static void Run(DelayedDelegate batch)
    {
        try
        {
            batch();
        }
        catch (ObjectDisposedException)
        {
            Log.Error($"The engine object assigned to the delayed call {batch.Method.DeclaringType?.Name}:{batch.Method.Name} has been destroyed. " +
                "Cancel requests that are no longer needed before cleaning up.");
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    static void RunTimedCalls()
    {
        bool anyPending = false;
        for (int i = 0; i < timed.Count; i++)
        {
            var call = timed[i];
            if (call.IsComplete) continue;
            anyPending = true;
            call.SecondsRemaining -= Time.Delta;
            timed[i] = call;
            if (call.SecondsRemaining > 0) continue;
            try
            {
                call.Callback!();
            }
            catch (Exception error)
            {
                Log.Error($"Unable to invoke delayed call '{call.TargetName}' as an exception was thrown");
                Log.Error(error);
            }
            if (timed[i].ID == call.ID) Complete(i);                                      // otherwise it was canceled and its slot reused
        }
        if (anyPending) return;
        areTimedCallsSubscribed = false;
        UpdateRunner.UpdateCallback -= RunTimedCalls;
    }

    static void Complete(int slot) => timed[slot] = timed[slot] with { IsComplete = true, Callback = null };
}
