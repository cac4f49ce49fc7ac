/*
 * Fights a recording again without a display: it restores the setting, checks the content hash,
 * feeds in the inputs at their frames and stops at the first differing hash.
 */
namespace Zorv.Battles;

/// <summary>Fights a recorded battle again and compares it frame by frame.</summary>
public static class BattleReplay
{
    /// <summary>The first difference, none when both battles are the same.</summary>
    public static string? Run(BattleRecording recording, ulong tablesHash, Action<Battle>? attach = null)
    {
        var setting = recording.Header.Restore();
        if (recording.Header.Content != BattleContentHash.Of(setting, tablesHash))
            return "The recording was made with other tables, another grid or another stage.";
        var run = new HeadlessBattle(setting) { EndsCutScenes = false };
        attach?.Invoke(run.Battle);
        run.Start();
        var hasher = new BattleFrameHasher();
        var next = 0;
        foreach (var expected in recording.Frames)
        {
            // Steps over frames that the recording left out. A battle that finishes early also
            // ends the loop and is compared as it stands.
            while (run.Battle.CurrentFrame < expected.Frame && run.Battle.GameState != BattleLogicState.Finished)
            {
                // Inputs go in before the step, as soon as their frame is reached. `next` only
                // moves forward, which relies on entries being in frame order.
                while (next < recording.Entries.Count && recording.Entries[next].Frame <= run.Battle.CurrentFrame)
                    run.Input.Apply(recording.Entries[next++]);
                run.Step();
            }
            var actual = hasher.Compute(run.Battle);
            if (actual != expected)
                return $"Frame {expected.Frame} differs in: {actual.DifferenceTo(expected)}.";
        }
        return null;
    }
}
