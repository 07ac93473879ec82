<div style="flex-wrap: wrap; align-items: flex-end">
    {{for run of it.innerhtml || []}}
    {{if run.dType === 'text'}}
    <span style="{{it2.textStyle(run)}}" on-tap="{{run['on-tap']}}">{{run.text}}</span>
    {{else}}
    <img style="{{it2.imageStyle(run)}}" />
    {{end}}
    {{end}}
</div>
