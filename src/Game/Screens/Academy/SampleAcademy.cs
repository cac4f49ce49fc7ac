/*
 * Puts made-up academy records into the local account, which the Sample methods of the academy
 * screens call after SampleAccount.Fill.
 */
namespace Zorv.Screens;

/// <summary>A day at school to look at: places some ranks up, with students in their rooms.</summary>
internal static class SampleAcademy
{
    public static void Fill()
    {
        var data = DataManager.Need<AcademyData>();
        var students = DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().ToArray();
        // Runs on across the zones, so visitors differ until the students are used up, then starts
        // over. The zone id sets the number: zone 6 gets two (6 % 4), zone 8 none.
        var next = 0;
        ZorvAccount.Instance.AcademyInfo.Sync(new AcademyDB
        {
            LastUpdate = ServerClock.Now,
            ZoneVisitCharacterDBs = data.ZoneData.ToDictionary(static zone => zone.Id, zone =>
                Enumerable.Range(0, (int)(zone.Id % 4)).Select(_ => new VisitingCharacterDB { UniqueId = students[next++ % students.Length] })
                    .ToList()),
            ZoneScheduleGroupRecords = new() { [data.ZoneData.First().Id] = [1] },
        }, [.. data.LocationData.Select(static place => new AcademyLocationDB { LocationId = place.Id, Rank = 2 + place.Id, Exp = 30 })],
            true);
        var shown = ClientSaveDataRepository.Instance.Get<OpenedAcademyZones>();
        foreach (var zone in data.ZoneData)
            if (!shown.Contains(zone.Id))
                shown.AddOpened(zone.Id);
    }
}
