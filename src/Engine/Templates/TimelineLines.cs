namespace Zorv.Engine;

/// <summary>
/// Timelines in templates:
///
///     timeline  duration=3 Wrap=Hold PlayOnCreate
///       track camera  bind=cameraNode
///         clip AnimationTimelineClip  Start=0 Duration=2 Clip=engage/camera
///       track lights:LightTrack  Muted
///
/// The line adds a director with that timeline to its node; a second line gives the same director another one to choose from.
/// `bind` names what a track moves.
/// </summary>
internal static class TimelineLines
{
    public static SceneObject? Build(TemplateBuilder builder, TemplateLine line, SceneObject node)
    {
        var director = node.GetOrAddComponent<TimelineDirector>();
        var timeline = new Timeline { Name = line.Name == "" ? node.Name : line.Name };
        foreach (var child in line.Children)
            timeline.Tracks.Add(BuildTrack(builder, child, director));
        if (line.Has("duration"))
            timeline.Duration = line.Get("duration", 0f);
        director.Add(timeline);
        builder.SetFields(director, line);
        builder.ReportUnread(line);
        return null;
    }

    private static TimelineTrack BuildTrack(TemplateBuilder builder, TemplateLine line, TimelineDirector director)
    {
        if (line.Kind != "track")
            throw line.Fault($"a timeline holds tracks, not '{line.Kind}'.");
        var track = line.Type == null ? new TimelineTrack() : Make<TimelineTrack>(line, line.Type);
        track.Name = line.Name;
        if (line.Get("bind") is string target)
            builder.Later(root =>
            {
                if (builder.FindNode(root, target) is SceneObject found)
                    director.Bind(track, found);
                else
                    builder.Fault(line, $"there is no node '{target}'.");
            });
        foreach (var child in line.Children)
        {
            if (child.Kind != "clip")
            {
                track.Nested.Add(BuildTrack(builder, child, director));
                continue;
            }
            var clip = Make<TimelineClip>(child, child.Name);
            builder.SetFields(clip, child);
            builder.ReportUnread(child);
            track.Clips.Add(clip);
        }
        builder.SetFields(track, line);
        builder.ReportUnread(line);
        return track;
    }

    private static T Make<T>(TemplateLine line, string name) where T : class =>
        (T)Activator.CreateInstance(ContentTypes.Find<T>(name) ?? throw line.Fault($"there is no {typeof(T).Name} class '{name}'."))!;
}
