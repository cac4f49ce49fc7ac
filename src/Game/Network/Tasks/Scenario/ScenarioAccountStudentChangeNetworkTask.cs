/*
 * Tells the server which account student was chosen and which one it replaces. It changes nothing
 * on the account and makes no message, so the caller keeps its own state.
 */
namespace Zorv.Network;

/// <summary>The student beside the player's name.</summary>
public sealed class ScenarioAccountStudentChangeNetworkTask
    : SessionTask<ScenarioAccountStudentChangeRequest, ScenarioAccountStudentChangeResponse>
{
    public long AccountStudent { get; set; }

    public long AccountStudentBefore { get; set; }

    protected override bool IsQuiet => true;

    protected override ScenarioAccountStudentChangeRequest BuildRequest() =>
        new() { AccountStudent = AccountStudent, AccountStudentBefore = AccountStudentBefore };
}
