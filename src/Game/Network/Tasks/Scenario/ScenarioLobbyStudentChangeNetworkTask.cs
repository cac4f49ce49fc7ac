/*
 * Tells the server the new lobby students together with the former ones. Either list is sent as
 * null if unset, and the answer changes nothing on the account here.
 */
namespace Zorv.Network;

/// <summary>The students in the lobby.</summary>
public sealed class ScenarioLobbyStudentChangeNetworkTask
    : SessionTask<ScenarioLobbyStudentChangeRequest, ScenarioLobbyStudentChangeResponse>
{
    public List<long>? LobbyStudents { get; set; }

    public List<long>? LobbyStudentsBefore { get; set; }

    protected override bool IsQuiet => true;

    protected override ScenarioLobbyStudentChangeRequest BuildRequest() =>
        new() { LobbyStudents = LobbyStudents, LobbyStudentsBefore = LobbyStudentsBefore };
}
