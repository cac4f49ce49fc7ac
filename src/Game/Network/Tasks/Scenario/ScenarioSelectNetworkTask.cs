/*
 * Sends which answer group was picked in a script group as a quiet request, so nothing is locked
 * or shown and no answer is applied here.
 */
namespace Zorv.Network;

/// <summary>What was answered in a story.</summary>
public sealed class ScenarioSelectNetworkTask : SessionTask<ScenarioSelectRequest, ScenarioSelectResponse>
{
    public long ScriptGroupId { get; set; }

    public long ScriptSelectGroup { get; set; }

    protected override bool IsQuiet => true;

    protected override ScenarioSelectRequest BuildRequest() =>
        new() { ScriptGroupId = ScriptGroupId, ScriptSelectGroup = ScriptSelectGroup };
}
