<div w-class="figures">
    {{for i, row of it2.rows}}<span w-did="{{i}}" w-class="row">{{row}}</span>{{end}}
</div>
